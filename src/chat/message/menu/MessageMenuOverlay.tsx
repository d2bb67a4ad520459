import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import type { MenuEntryKey } from './menuEntries';
import { MenuIcon } from './MenuIcon';

export interface OverlayMenuItem {
  key: string;
  icon: MenuEntryKey;
  label: string;
  /**
   * Called when the user presses the button. The menu stays open unless this function calls
   * `closeMenu` of `MessageContext`.
   */
  onPress: () => void;
}

interface MessageMenuOverlayProps {
  visible: boolean;
  /** The position of the panel's top left corner on the screen. */
  layout: { x: number; y: number };
  menuItems: readonly OverlayMenuItem[];
  onClose: () => void;
}

const ITEMS_PER_ROW = 5;
const ITEM_WIDTH = 48;
const PANEL_PADDING = 10;
const HIDDEN_SCALE = 0.98;
const FADE_IN_MS = 80;
const FADE_OUT_MS = 100;
/** The delay before a closed menu unmounts. Longer than the animation, which may start late. */
const UNMOUNT_DELAY_MS = FADE_OUT_MS + 50;

const splitIntoRows = (items: readonly OverlayMenuItem[]): OverlayMenuItem[][] =>
  Array.from({ length: Math.ceil(items.length / ITEMS_PER_ROW) }, (_, row) =>
    items.slice(row * ITEMS_PER_ROW, (row + 1) * ITEMS_PER_ROW),
  );

/**
 * Fades the menu in and out. Returns the animated style, and whether to render the menu, which stays
 * true until the menu has faded out.
 */
function useMenuFade(visible: boolean) {
  const [isRendered, setIsRendered] = useState(visible);
  if (visible && !isRendered) setIsRendered(true);

  const scale = useSharedValue(HIDDEN_SCALE);
  const opacity = useSharedValue(0);
  useEffect(() => {
    if (visible) {
      scale.set(withSpring(1, { damping: 10, stiffness: 300 }));
      opacity.set(withTiming(1, { duration: FADE_IN_MS }));
      return undefined;
    }
    scale.set(withTiming(HIDDEN_SCALE, { duration: 80 }));
    opacity.set(withTiming(0, { duration: FADE_OUT_MS }));
    const timer = setTimeout(() => setIsRendered(false), UNMOUNT_DELAY_MS);
    return () => clearTimeout(timer);
  }, [visible, scale, opacity]);

  const animatedStyle = useAnimatedStyle(() => ({
    opacity: opacity.value,
    transform: [{ scale: scale.value }],
  }));
  return { isRendered, animatedStyle };
}

/**
 * A dark menu over the whole chat, with a grid of buttons. Message rows can open it with `openMenu`
 * from `MessageContext`, and pass the buttons. The usual menu of a bubble is `MessageMenu`.
 */
export function MessageMenuOverlay({
  visible,
  layout,
  menuItems,
  onClose,
}: MessageMenuOverlayProps) {
  const { isRendered, animatedStyle } = useMenuFade(visible);
  if (!isRendered) return null;

  const width = Math.min(menuItems.length, ITEMS_PER_ROW) * ITEM_WIDTH + 2 * PANEL_PADDING;
  return (
    // While the menu fades out, its buttons are still visible, but must not react any more.
    <View className="absolute inset-0 z-50" pointerEvents={visible ? 'auto' : 'none'}>
      <Pressable
        accessible={false}
        tabIndex={-1}
        className="absolute inset-0 bg-black/25"
        onPress={onClose}
      />
      <Animated.View
        role="menu"
        testID="message-menu-overlay"
        style={[styles.panel, { left: layout.x, top: layout.y, width }, animatedStyle]}
      >
        {splitIntoRows(menuItems).map((row, index) => (
          <View key={row[0]?.key}>
            {index > 0 ? <View className="my-2 h-px bg-white/10" /> : null}
            <View className="flex-row">
              {row.map(({ key, icon, label, onPress }) => (
                <Pressable
                  key={key}
                  role="menuitem"
                  aria-label={label}
                  className="h-[52px] items-center justify-center gap-1 active:opacity-60"
                  style={{ width: ITEM_WIDTH }}
                  onPress={onPress}
                >
                  <MenuIcon name={icon} color="#ffffff" />
                  <Text className="text-[10px] leading-3 text-white">{label}</Text>
                </Pressable>
              ))}
            </View>
          </View>
        ))}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    paddingVertical: 8,
    paddingHorizontal: PANEL_PADDING,
    borderRadius: 16,
    backgroundColor: '#232323',
    boxShadow: '0 4px 12px rgba(0, 0, 0, 0.25)',
  },
});
