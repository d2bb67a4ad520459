import { isUnchecked } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';

/** What the role may know of the chat as it is now. */
export const getCheckedMessages = ({ latest: chat }: OpenChat): LocalMessage[] =>
  chat.getView().messages.filter((message) => !isUnchecked(message));
