import type { Contact, LocalMessage, UserProfile } from '@/model';
import type { OpenChat } from '../OpenChat';
import type { UseChatResult } from '../types';

/** The chat that takes what other screens hand over, and who answers there. */
export interface Receiver {
  chat: OpenChat;
  contact?: Contact;
  profile: UserProfile;
  resetWaitTimer: () => void;
  handleGenerate: UseChatResult['handleGenerate'];
  handleGenerateWithReplyMode: (message: LocalMessage) => void;
}
