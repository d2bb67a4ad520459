import { getFrequencySettings } from '@/ai';
import type { Contact } from '@/model';
import type { ReplySettings } from './saveReplySetting';

/** What holds where the role says nothing is only shown: it is not stored unless it is chosen. */
export const readReplySettings = (role: Contact): ReplySettings => ({
  ...getFrequencySettings(role),
  momentFrequency: role.momentFrequency ?? 'sometimes',
  disableActionDescription: role.disableActionDescription ?? true,
  allowTransfer: role.allowTransfer ?? true,
  languageCode: role.languageCode ?? 'zh-TW',
  msgRange: role.msgRange,
});
