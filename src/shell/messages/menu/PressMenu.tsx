import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Modal, Pressable, Text, useWindowDimensions, View } from 'react-native';
import { cn } from '@/core/app';
import type { ScreenPoint } from './pointer';

export interface MenuItem {
  text: string;
  isDestructive?: boolean;
  onPress: () => void;
}

interface PressMenuProps {
  label: string;
  items: MenuItem[];
  at: ScreenPoint;
  onClose: () => void;
}

const WIDTH = 176;
const ITEM_HEIGHT = 48;
const MARGIN = 12;

/** Beside the finger or the pointer, and always whole on the screen. */
function usePlace({ x, y }: ScreenPoint, itemCount: number) {
  const window = useWindowDimensions();
  const height = itemCount * ITEM_HEIGHT;
  const fit = (start: number, size: number, space: number) =>
    Math.max(MARGIN, Math.min(start, space - size - MARGIN));
  return { left: fit(x, WIDTH, window.width), top: fit(y, height, window.height), width: WIDTH };
}

/** The menu that a long press opens. */
export function PressMenu({ label, items, at, onClose }: PressMenuProps) {
  const { t } = useTranslation();
  const place = usePlace(at, items.length);
  const views = useRef<(View | null)[]>([]);
  useEffect(() => views.current[0]?.focus(), []);

  const moveFocus = (event: { key: string; preventDefault: () => void }, index: number) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    views.current.at((index + step) % items.length)?.focus();
  };

  return (
    <Modal transparent animationType="fade" onRequestClose={onClose}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('关闭')}
        tabIndex={-1}
        className="absolute inset-0 cursor-default bg-black/20"
        onPress={onClose}
      />
      <View
        role="menu"
        aria-label={label}
        className="absolute overflow-hidden rounded-2xl bg-surface shadow-lg dark:bg-surface-muted"
        style={place}
      >
        {items.map(({ text, isDestructive, onPress }, index) => (
          <Pressable
            key={text}
            ref={(view) => {
              views.current[index] = view;
            }}
            role="menuitem"
            className={cn(
              'justify-center px-4 hover:bg-text/5 active:bg-text/10',
              index > 0 && 'border-t border-text/5',
            )}
            style={{ height: ITEM_HEIGHT }}
            onPress={() => {
              onClose();
              onPress();
            }}
            {...{ onKeyDown: (event: KeyboardEvent) => moveFocus(event, index) }}
          >
            <Text className={cn('text-[16px]', isDestructive ? 'text-danger' : 'text-text')}>
              {text}
            </Text>
          </Pressable>
        ))}
      </View>
    </Modal>
  );
}
