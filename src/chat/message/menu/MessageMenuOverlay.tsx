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
  onPress: () => void;
}

interface MessageMenuOverlayProps {
  visible: boolean;
  /** The panel's top left corner on the screen. */
  layout: { x: number; y: number };
  menuItems: readonly OverlayMenuItem[];
  onClose: () => void;
}

const PER_ROW = 5;
const CELL = 48;
const EDGE = 10;
const SMALL = 0.98;
const UNMOUNT_MS = 150;

const toRows = (items: readonly OverlayMenuItem[]): OverlayMenuItem[][] =>
  Array.from({ length: Math.ceil(items.length / PER_ROW) }, (_, row) =>
    items.slice(row * PER_ROW, (row + 1) * PER_ROW),
  );

/** Stays for a moment after it was closed, so that it can fade. */
function useIsMounted(visible: boolean): boolean {
  const [isLeaving, setIsLeaving] = useState(visible);
  useEffect(() => {
    const timer = setTimeout(() => setIsLeaving(visible), visible ? 0 : UNMOUNT_MS);
    return () => clearTimeout(timer);
  }, [visible]);
  return visible || isLeaving;
}

/** A dark grid of buttons at a given place, over the whole chat. */
export function MessageMenuOverlay({
  visible,
  layout,
  menuItems,
  onClose,
}: MessageMenuOverlayProps) {
  const isMounted = useIsMounted(visible);
  const scale = useSharedValue(SMALL);
  const opacity = useSharedValue(0);
  useEffect(() => {
    scale.set(
      visible
        ? withSpring(1, { damping: 10, stiffness: 300 })
        : withTiming(SMALL, { duration: 80 }),
    );
    opacity.set(withTiming(visible ? 1 : 0, { duration: visible ? 80 : 100 }));
  }, [visible, scale, opacity]);
  const motion = useAnimatedStyle(() => ({
    opacity: opacity.value,
    transform: [{ scale: scale.value }],
  }));
  if (!isMounted) return null;

  const width = Math.min(menuItems.length, PER_ROW) * CELL + 2 * EDGE;
  return (
    <View className="absolute inset-0 z-50">
      <Pressable
        accessible={false}
        tabIndex={-1}
        className="absolute inset-0 bg-black/25"
        onPress={onClose}
      />
      <Animated.View
        role="menu"
        testID="message-menu-overlay"
        style={[styles.panel, { left: layout.x, top: layout.y, width }, motion]}
      >
        {toRows(menuItems).map((row, index) => (
          <View key={row[0]?.key}>
            {index > 0 ? <View className="my-2 h-px bg-white/10" /> : null}
            <View className="flex-row">
              {row.map(({ key, icon, label, onPress }) => (
                <Pressable
                  key={key}
                  role="menuitem"
                  aria-label={label}
                  className="h-[52px] w-12 items-center justify-center gap-1 active:opacity-60"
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
    paddingHorizontal: EDGE,
    borderRadius: 16,
    backgroundColor: '#232323',
    boxShadow: '0 4px 12px rgba(0, 0, 0, 0.25)',
  },
});
