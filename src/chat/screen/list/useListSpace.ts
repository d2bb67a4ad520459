import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/core/app';
import { MODEL_SWITCH_OVERHANG } from '../../composer/bar/switchPlaces';
import type { ChatStanding } from '../chatStanding';
import type { ChatDock } from '../dock/useChatDock';
import { CHAT_HEADER_HEIGHT } from '../header/headerHeight';

interface ListSpace {
  /** Above the first and below the last message. */
  top: number;
  bottom: number;
  /** What covers the ends of the scroll indicator. */
  covered: { top: number; bottom: number };
}

/** A chat without a role's standing can always be written to. */
const ALWAYS = { canWrite: true };

/** The room that the list leaves to the header and the composer that lie over its ends. */
export function useListSpace(
  { isGlass, composerHeight }: ChatDock,
  { canWrite }: Pick<ChatStanding, 'canWrite'> = ALWAYS,
): ListSpace {
  const { top } = useSafeAreaInsets();
  if (isGlass) {
    return {
      top: top + CHAT_HEADER_HEIGHT + 10,
      bottom: composerHeight + 12 + (canWrite ? MODEL_SWITCH_OVERHANG.glass : 0),
      covered: { top: top + CHAT_HEADER_HEIGHT, bottom: Math.max(0, composerHeight - 8) },
    };
  }
  return {
    // Elsewhere the header is opaque and stands above the list.
    top: isIos ? top + 50 : 0,
    bottom: canWrite ? MODEL_SWITCH_OVERHANG.legacy : 0,
    covered: { top: isIos ? 40 : 0, bottom: 0 },
  };
}
