import { useCallback, useState, type ReactNode } from 'react';
import { Keyboard, Pressable, type StyleProp, type ViewStyle } from 'react-native';
import { isWeb } from '@/platform/device';
import { useMenuGestures, type PressPoint } from '@/ui/kit';
import { BubbleLongPressContext, LONG_PRESS_DELAY_MS } from './bubbleLongPress';
import type { MessageMenuInput } from './menuEntries';
import { MessageMenu } from './MessageMenu';

export interface MessageContextMenuProps extends MessageMenuInput {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * Returns the point next to which the menu opens: the centre of the pressed element, or the
 * position of the touch if the element's size is unknown.
 */
const getMenuAnchor = ({ x, y, target }: PressPoint) =>
  target?.width ? { x: target.x + target.width / 2, y: target.y + target.height / 2 } : { x, y };

/** A bubble with a menu. A long press, a right click or the menu key opens the menu. */
export function MessageContextMenu({ style, children, ...menuProps }: MessageContextMenuProps) {
  const [anchor, setAnchor] = useState<{ x: number; y: number }>();
  // Memoize `openMenu`, because a new function would change the context value and re-render the
  // bubble's content.
  const openMenu = useCallback((press: PressPoint) => setAnchor(getMenuAnchor(press)), []);
  const gestures = useMenuGestures(openMenu);
  return (
    <BubbleLongPressContext.Provider value={gestures.onLongPress}>
      <Pressable
        {...gestures}
        // Do not combine the content into one accessible element, because screen readers must reach
        // the texts and buttons inside.
        accessible={false}
        // On phones, a press on a bubble hides the keyboard, like a press next to a bubble.
        onPress={isWeb ? undefined : Keyboard.dismiss}
        android_disableSound
        delayLongPress={LONG_PRESS_DELAY_MS}
        className="shrink cursor-auto web:[-webkit-touch-callout:none] web:[@media(pointer:coarse)]:select-none"
        style={style}
      >
        {children}
      </Pressable>
      {anchor ? (
        <MessageMenu {...menuProps} anchor={anchor} onClose={() => setAnchor(undefined)} />
      ) : null}
    </BubbleLongPressContext.Provider>
  );
}
