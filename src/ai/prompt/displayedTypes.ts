import { getMessageKindsWith } from '@/model';

/** The types of a role's actions that a chat shows as messages. */
export const SUPPORT_DISPLAY_MESSAGE_TYPES = getMessageKindsWith('isShownFromRole');
