import { kindsThat, readContent, type LocalMessage } from '@/model';

const MEDIA = kindsThat('isMedia');

/** Words of the user that have not passed moderation yet: nobody else may read them. */
export const isUnchecked = ({ role, syncStatus, content }: LocalMessage): boolean =>
  role === 'user' && syncStatus === 'local' && !MEDIA.has(readContent(content).type);
