import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { DANGER_TEXT } from '../dangerText';
import { OverlayModal } from '../overlay/OverlayModal';
import type { ScreenPoint } from './menuGestures';
import { ITEM_HEIGHT, useMenuPlace } from './menuPlace';
import { useChoice } from './useChoice';
import { useMenuFocus } from './useMenuFocus';

interface MenuItem {
  text: string;
  /** Stands at the end of the line, 20 points in size. */
  icon?: ReactNode;
  isDestructive?: boolean;
  onPress: () => void;
}

interface PressMenuProps {
  /** What the menu is about, for screen readers. */
  label: string;
  items: MenuItem[];
  at: ScreenPoint;
  /** A copy of what was pressed, which lifts out of the screen. Without it the menu is at the finger. */
  lifted?: ReactNode;
  onClose: () => void;
}

const CARD = 'absolute overflow-hidden rounded-[20px] bg-surface';
const SHADOW = { boxShadow: '0 8px 28px #00000029' };

/** The menu that a long press opens. */
export function PressMenu({ label, items, at, lifted, onClose }: PressMenuProps) {
  const { t } = useTranslation();
  const place = useMenuPlace(at, items.length, Boolean(lifted));
  const focusOf = useMenuFocus(items.length);
  const { visible, choose } = useChoice(onClose);

  return (
    <OverlayModal visible={visible} aria-label={label} onRequestClose={onClose}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('关闭')}
        tabIndex={-1}
        className={cn(
          'absolute inset-0 cursor-default bg-black/20',
          // The blur takes part of the veil's work.
          place.lifted && 'web:bg-black/10 web:backdrop-blur-[5px] web:dark:bg-black/20',
        )}
        onPress={onClose}
      />
      {place.lifted ? (
        <View
          aria-hidden
          importantForAccessibility="no-hide-descendants"
          pointerEvents="none"
          className={CARD}
          style={[place.lifted, SHADOW]}
        >
          {lifted}
        </View>
      ) : null}
      <View
        role="menu"
        aria-label={label}
        className={cn(CARD, 'dark:bg-surface-muted')}
        style={[place.menu, SHADOW]}
      >
        {items.map(({ text, icon, isDestructive, onPress }, index) => (
          <Pressable
            key={text}
            role="menuitem"
            className={cn(
              'flex-row items-center justify-between gap-3 px-4 hover:bg-text/5 active:bg-text/10',
              index > 0 && 'border-t border-text/10',
            )}
            style={{ height: ITEM_HEIGHT }}
            onPress={() => choose(onPress)}
            {...focusOf(index)}
          >
            <Text
              numberOfLines={1}
              maxFontSizeMultiplier={2.4}
              className={cn('shrink text-[16px]', isDestructive ? DANGER_TEXT : 'text-text')}
            >
              {text}
            </Text>
            {icon}
          </Pressable>
        ))}
      </View>
    </OverlayModal>
  );
}
