import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';
import { DANGER_TEXT_CLASS } from '../dangerText';
import { OverlayModal } from '../overlay/OverlayModal';
import type { PressPoint } from './openMenuAtPress';
import { useMenuModalState } from './useMenuModalState';
import { useMenuFocus } from './useMenuFocus';

interface MenuItem {
  text: string;
  /** Shown at the end of the row, 20 points in size. */
  icon?: ReactNode;
  isDestructive?: boolean;
  onPress: () => void;
}

interface ContextMenuProps {
  /** Label of the menu for screen readers. */
  label: string;
  items: MenuItem[];
  at: PressPoint;
  /**
   * A copy of the pressed view, drawn on top of the dimmed screen. The menu opens below this copy,
   * or at the finger if there is no copy.
   */
  pressedViewCopy?: ReactNode;
  onClose: () => void;
}

const CARD_CLASS = 'absolute overflow-hidden rounded-[20px] bg-surface';
const CARD_SHADOW = { boxShadow: '0 8px 28px #00000029' };

const ITEM_HEIGHT = 48;
const MENU_WIDTH = 232;
/** Minimum distance between the menu and the edges of the screen, in points. */
const SCREEN_MARGIN = 10;
const GAP_BETWEEN_PRESSED_VIEW_AND_MENU = 12;

/**
 * Returns positions for the menu and for the copy of the pressed view, so that both are completely
 * on the screen.
 */
function useMenuLayout(
  { x, y, target }: PressPoint,
  itemCount: number,
  showsCopyOfPressedView: boolean,
) {
  const window = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const menuHeight = itemCount * ITEM_HEIGHT;
  const maxTop = window.height - insets.bottom - SCREEN_MARGIN - menuHeight;
  const clamp = (start: number, max: number) => Math.max(SCREEN_MARGIN, Math.min(start, max));

  if (!showsCopyOfPressedView || !target) {
    const left = clamp(x, window.width - MENU_WIDTH - SCREEN_MARGIN);
    return { menu: { left, top: clamp(y, maxTop), width: MENU_WIDTH } };
  }
  // If the menu does not fit below the pressed view, draw the menu and the copy of the view higher
  // up.
  const top = clamp(target.y, maxTop - GAP_BETWEEN_PRESSED_VIEW_AND_MENU - target.height);
  const right = window.width - target.x - target.width + SCREEN_MARGIN;
  return {
    menu: {
      right,
      top: top + target.height + GAP_BETWEEN_PRESSED_VIEW_AND_MENU,
      width: MENU_WIDTH,
    },
    copy: { left: target.x + SCREEN_MARGIN, top, width: target.width - 2 * SCREEN_MARGIN },
  };
}

/** The menu that opens after a long press. */
export function ContextMenu({ label, items, at, pressedViewCopy, onClose }: ContextMenuProps) {
  const { t } = useTranslation();
  const layout = useMenuLayout(at, items.length, Boolean(pressedViewCopy));
  const getFocusProps = useMenuFocus(items.length);
  const { visible, choose } = useMenuModalState(onClose);

  return (
    <OverlayModal visible={visible} aria-label={label} onRequestClose={onClose}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('关闭')}
        tabIndex={-1}
        className={cn(
          'absolute inset-0 cursor-default bg-black/20',
          // Browsers also blur the page behind the menu, so a lighter backdrop is enough.
          layout.copy && 'web:bg-black/10 web:backdrop-blur-[5px] web:dark:bg-black/20',
        )}
        onPress={onClose}
      />
      {layout.copy ? (
        <View
          aria-hidden
          importantForAccessibility="no-hide-descendants"
          pointerEvents="none"
          className={CARD_CLASS}
          style={[layout.copy, CARD_SHADOW]}
        >
          {pressedViewCopy}
        </View>
      ) : null}
      <View
        role="menu"
        aria-label={label}
        className={cn(CARD_CLASS, 'dark:bg-surface-muted')}
        style={[layout.menu, CARD_SHADOW]}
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
            {...getFocusProps(index)}
          >
            <Text
              numberOfLines={1}
              maxFontSizeMultiplier={2.4}
              className={cn('shrink text-[16px]', isDestructive ? DANGER_TEXT_CLASS : 'text-text')}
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
