import { useState, type ReactNode } from 'react';
import { Keyboard, Pressable, type StyleProp, type ViewStyle } from 'react-native';
import { isWeb } from '@/platform/device';
import { menuGestures, type ScreenPoint } from '@/ui/kit';
import { HOLD_MS, HoldContext } from './hold';
import type { MenuHandlers } from './menuEntries';
import { MessageMenu } from './MessageMenu';

export interface MessageContextMenuProps extends MenuHandlers {
  messageId: string;
  /** The kind of what the menu is about; without one it cannot be kept. */
  messageType?: string;
  isTranslated?: boolean;
  style?: StyleProp<ViewStyle>;
  /** The bubble. */
  children: ReactNode;
}

/** The middle of what was pressed, or the finger's place where that cannot be measured. */
const getAnchor = ({ x, y, target }: ScreenPoint) =>
  target?.width ? { x: target.x + target.width / 2, y: target.y + target.height / 2 } : { x, y };

/** A bubble with a menu, which a long press, a right click or the menu key opens. */
export function MessageContextMenu({ style, children, ...menu }: MessageContextMenuProps) {
  const [anchor, setAnchor] = useState<{ x: number; y: number }>();
  const [gestures] = useState(() => menuGestures((at) => setAnchor(getAnchor(at))));
  return (
    <HoldContext.Provider value={gestures.onLongPress}>
      <Pressable
        // What is inside is read and pressed by itself.
        accessible={false}
        // As a touch beside it does.
        onPress={isWeb ? undefined : Keyboard.dismiss}
        android_disableSound
        delayLongPress={HOLD_MS}
        className="shrink cursor-auto web:[-webkit-touch-callout:none] web:[@media(pointer:coarse)]:select-none"
        style={style}
        {...gestures}
      >
        {children}
      </Pressable>
      {anchor ? (
        <MessageMenu {...menu} anchor={anchor} onClose={() => setAnchor(undefined)} />
      ) : null}
    </HoldContext.Provider>
  );
}
