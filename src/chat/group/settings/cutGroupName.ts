import { GROUP_NAME_LIMIT } from '../records/groupConstants';

/** Never leaves half an emoji at the end. */
export const cutGroupName = (name: string): string =>
  name.slice(0, GROUP_NAME_LIMIT).replace(/[\uD800-\uDBFF]$/, '');
