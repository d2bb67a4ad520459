import { useState } from 'react';
import {
  Keyboard,
  Platform,
  Pressable,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
  type LayoutChangeEvent,
} from 'react-native';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { DANGER_TEXT_CLASS, OverlayModal, RnBlurView, useMenuChoice } from '@/ui/kit';
import { useMenuFocus } from '@/ui/kit/menu/useMenuFocus';
import { rgbToHex, useTheme } from '@/ui/theme';
import type { MessageMenuEntry, MessageMenuInput } from './menuEntries';
import { MenuIcon } from './MenuIcon';
import { getMenuPosition, MENU_ENTRY_HEIGHT, MENU_PADDING, MENU_WIDTH } from './getMenuPosition';
import { useMenuEntries, useTrackMenuChoice } from './useMessageMenu';

interface MessageMenuProps extends MessageMenuInput {
  /** The centre of the bubble, in window coordinates. */
  anchor: { x: number; y: number };
  onClose: () => void;
}

/**
 * The colours of destructive menu buttons. If undefined, the danger colour of the theme is used.
 */
const DANGER_COLORS = { light: '#C93B3B', dark: undefined };

/** Use an opaque background on Android, where the menu cannot blur the chat behind it. */
const BACKGROUND_COLORS =
  Platform.OS === 'android'
    ? { light: '#FAFAFA', dark: '#2E2E2E' }
    : { light: 'rgba(250, 250, 250, 0.82)', dark: 'rgba(46, 46, 46, 0.8)' };

interface MenuButtonProps {
  entry: MessageMenuEntry;
  /** Props that let the arrow keys move the focus to the button. */
  focusProps: ReturnType<ReturnType<typeof useMenuFocus>>;
  onPress: () => void;
}

function MenuButton({ entry, focusProps, onPress }: MenuButtonProps) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const dangerColor = DANGER_COLORS[colorScheme] ?? rgbToHex(colors.danger);
  return (
    <Pressable
      role="menuitem"
      className="flex-row items-center gap-3 px-5 hover:bg-text/5 active:bg-text/10"
      style={{ height: MENU_ENTRY_HEIGHT }}
      onPress={onPress}
      {...focusProps}
    >
      <View className="h-6 w-7 items-center justify-center">
        <MenuIcon
          name={entry.key}
          color={entry.destructive ? dangerColor : rgbToHex(colors.text)}
        />
      </View>
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={1.9}
        className={cn('shrink text-[17px]', entry.destructive ? DANGER_TEXT_CLASS : 'text-text')}
      >
        {t(entry.title)}
      </Text>
    </Pressable>
  );
}

/** The menu of a message: a list of buttons next to its bubble. */
export function MessageMenu({ anchor, onClose, ...menuInput }: MessageMenuProps) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const windowSize = useWindowDimensions();
  /** The size of the overlay. Until the overlay is measured, this is the window's size. */
  const [overlaySize, setOverlaySize] = useState<{ width: number; height: number }>(windowSize);
  const entries = useMenuEntries(menuInput);
  const trackChoice = useTrackMenuChoice(menuInput.messageId);
  const getFocusProps = useMenuFocus(entries.length);
  const { visible, choose } = useMenuChoice(onClose);

  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    setOverlaySize({ width: layout.width, height: layout.height });

  const handlePress = ({ key, report, run }: MessageMenuEntry) =>
    choose(() => {
      trackChoice(report);
      if (key === 'edit') Keyboard.dismiss();
      run();
    });

  return (
    <OverlayModal visible={visible} aria-label={t('更多')} onRequestClose={onClose}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('关闭')}
        tabIndex={-1}
        className="absolute inset-0 cursor-default bg-black/[0.28]"
        onLayout={measure}
        onPress={onClose}
      />
      <View
        role="menu"
        aria-label={t('更多')}
        style={[styles.panel, getMenuPosition(anchor, overlaySize, entries.length)]}
      >
        <RnBlurView
          intensity={60}
          backgroundColor={BACKGROUND_COLORS[colorScheme]}
          style={styles.glass}
          className="web:backdrop-blur-[28px] web:backdrop-saturate-150"
        />
        {entries.map((entry, index) => (
          <MenuButton
            key={entry.key}
            entry={entry}
            focusProps={getFocusProps(index)}
            onPress={() => handlePress(entry)}
          />
        ))}
      </View>
    </OverlayModal>
  );
}

const CORNER_RADIUS = 24;

const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    width: MENU_WIDTH,
    minHeight: 60,
    paddingVertical: MENU_PADDING,
    borderRadius: CORNER_RADIUS,
    boxShadow: '0 18px 48px rgba(0, 0, 0, 0.26), 0 2px 8px rgba(0, 0, 0, 0.1)',
  },
  glass: { ...StyleSheet.absoluteFill, borderRadius: CORNER_RADIUS, overflow: 'hidden' },
});
