import { kindsThat } from '@/model';

/** The kinds of action that a chat shows as messages. */
export const SUPPORT_DISPLAY_MESSAGE_TYPES = kindsThat('isShownOfRole');
