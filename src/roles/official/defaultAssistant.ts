import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';

const appIcon: number = require('../../../assets/images/icon.png');

/** The built-in contact whose chat shows the announcements. */
export const defaultAssistant: Contact = {
  id: OFFICIAL_ASSISTANT_ID,
  name: 'Ombrin小助手',
  gender: 'male',
  avatar: appIcon,
  speakingStyle: '溫和友善，樂於助人',
  lastMessage: '',
  lastMessageRole: 'assistant',
  lastMessageType: 'text',
  isBusy: false,
};
