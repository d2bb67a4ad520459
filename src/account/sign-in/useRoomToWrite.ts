import { useRef } from 'react';
import { TextInput, type LayoutChangeEvent, type ScrollView } from 'react-native';
import { isWeb } from '@/platform/device';

/** The logo with its title, and what is free below them. */
const LOGO_HEIGHT = 188;

/**
 * Above the keyboard is no room for the whole page, and whoever writes needs the logo least: it leaves
 * the screen, as far as that brings more of the end into view.
 */
export function useRoomToWrite() {
  const page = useRef<ScrollView>(null);
  const heights = useRef({ room: 0, content: 0 });

  const note = (height: Partial<typeof heights.current>) => {
    const { room, content } = Object.assign(heights.current, height);
    const hidden = Math.max(0, content - room);
    if (isWeb || (hidden > 0 && !TextInput.State.currentlyFocusedInput())) return;
    page.current?.scrollTo({ y: Math.min(hidden, LOGO_HEIGHT) });
  };

  return {
    ref: page,
    onLayout: ({ nativeEvent }: LayoutChangeEvent) => note({ room: nativeEvent.layout.height }),
    onContentSizeChange: (_width: number, content: number) => note({ content }),
  };
}
