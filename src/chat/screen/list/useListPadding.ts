import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/core/app';
import { MESSAGE_LIST_BOTTOM_PADDING } from '../../composer/bar/modelPillLayout';
import type { ChatSendPermission } from '../chatAvailability';
import type { ChatLayout } from '../layout/useChatLayout';
import { CHAT_HEADER_HEIGHT } from '../header/headerHeight';

interface ListPadding {
  top: number;
  bottom: number;
  /**
   * The heights that the header and the composer cover. The scroll indicator stays between them.
   */
  indicatorInsets: { top: number; bottom: number };
}

/** Used for groups, to which the user can always write. */
const DEFAULT_SEND_PERMISSION = { canSendMessages: true };

/**
 * Returns padding so that the header, the composer and the button that switches the AI model do not
 * cover the first and last messages.
 */
export function useListPadding(
  { isGlass, composerHeight }: ChatLayout,
  { canSendMessages }: Pick<ChatSendPermission, 'canSendMessages'> = DEFAULT_SEND_PERMISSION,
): ListPadding {
  const { top } = useSafeAreaInsets();
  if (isGlass) {
    return {
      top: top + CHAT_HEADER_HEIGHT + 10,
      bottom: composerHeight + 12 + (canSendMessages ? MESSAGE_LIST_BOTTOM_PADDING.glass : 0),
      indicatorInsets: { top: top + CHAT_HEADER_HEIGHT, bottom: Math.max(0, composerHeight - 8) },
    };
  }
  return {
    // The header covers the top of the list on iOS. On Android and in browsers, the list begins
    // below the header, so it needs no padding.
    top: isIos ? top + 50 : 0,
    bottom: canSendMessages ? MESSAGE_LIST_BOTTOM_PADDING.legacy : 0,
    indicatorInsets: { top: isIos ? 40 : 0, bottom: 0 },
  };
}
