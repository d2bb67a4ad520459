import { useState } from 'react';
import {
  Platform,
  Pressable,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
  type LayoutChangeEvent,
} from 'react-native';
import { getRecallEligibility } from '@/ai';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import { favoritesAtom, useAtomValue } from '@/core/state';
import { OverlayModal, RnBlurView, useMenuModalState } from '@/ui/kit';
import { useMenuFocus, type MenuFocusProps } from '@/ui/kit/menu/useMenuFocus';
import { rgbToHex, useTheme } from '@/ui/theme';
import { useMessageContext } from '../MessageContext';
import { getMenuEntries, type MessageMenuEntry, type MessageMenuInput } from './menuEntries';
import { MenuIcon } from './MenuIcon';
import { getMenuPosition, MENU_ENTRY_HEIGHT, MENU_PADDING, MENU_WIDTH } from './getMenuPosition';

interface MessageMenuProps extends MessageMenuInput {
  /** The centre of the bubble, in window coordinates. */
  anchor: { x: number; y: number };
  onClose: () => void;
}

/**
 * The colours of the menu's background. Opaque on Android, where the menu cannot blur the chat
 * behind it.
 */
const BACKGROUND_COLORS =
  Platform.OS === 'android'
    ? { light: '#FAFAFA', dark: '#2E2E2E' }
    : { light: 'rgba(250, 250, 250, 0.82)', dark: 'rgba(46, 46, 46, 0.8)' };

interface MenuButtonProps {
  entry: MessageMenuEntry;
  /** Props that let the arrow keys move the focus to the button. */
  focusProps: MenuFocusProps;
  onPress: () => void;
}

function MenuButton({ entry, focusProps, onPress }: MenuButtonProps) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  // The theme's red is too pale to be read on the light menu.
  const dangerColor = colorScheme === 'light' ? '#C93B3B' : rgbToHex(colors.danger);
  const color = entry.destructive ? dangerColor : rgbToHex(colors.text);
  return (
    <Pressable
      role="menuitem"
      className="flex-row items-center gap-3 px-5 hover:bg-text/5 active:bg-text/10"
      style={{ height: MENU_ENTRY_HEIGHT }}
      onPress={onPress}
      {...focusProps}
    >
      <View className="h-6 w-7 items-center justify-center">
        <MenuIcon name={entry.key} color={color} />
      </View>
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={1.9}
        className="shrink text-[17px]"
        style={{ color }}
      >
        {t(entry.title)}
      </Text>
    </Pressable>
  );
}

/**
 * Returns the position of the menu inside its overlay, and an event handler that measures the
 * overlay. Before the measurement, uses the size of the window.
 */
function useMenuPosition(anchor: MessageMenuProps['anchor'], entryCount: number) {
  const windowSize = useWindowDimensions();
  const [overlaySize, setOverlaySize] = useState<{ width: number; height: number }>(windowSize);
  return {
    menuPosition: getMenuPosition(anchor, overlaySize, entryCount),
    measureOverlay: ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
      setOverlaySize({ width: layout.width, height: layout.height }),
  };
}

/**
 * Returns the menu's buttons. Checks only once whether the message can be recalled, so that the
 * button does not disappear while the menu is open.
 */
function useMenuEntries(input: MessageMenuInput): MessageMenuEntry[] {
  const { message, canFavorite = true } = useMessageContext();
  const { permissionDetails } = useProfile().profile;
  const favorites = useAtomValue(favoritesAtom);
  const [canRecall] = useState(() => getRecallEligibility(message).canRecall);
  return getMenuEntries({
    ...input,
    canRecall,
    canFavorite,
    canEdit: permissionDetails?.allowDangerousEdit === true,
    isFavorite: favorites.some(({ messageId }) => messageId === message.id),
    syncStatus: message.syncStatus,
  });
}

/** Returns a function that reports the chosen button to analytics. */
function useMenuChoiceTracker(): (analyticsName: string) => void {
  const { message, contact } = useMessageContext();
  return (analyticsName) => {
    const properties: AnalyticsProperties = {
      content_info: { id: message.id, type: 'MESSAGE', content: analyticsName },
    };
    if (contact?.id) {
      properties.page_info = { id: contact.id, title: contact.name, type: 'ROLE' };
    }
    sensorTrack.click('message_action_click', properties);
  };
}

/** The menu of a message: a list of buttons next to its bubble. */
export function MessageMenu({ anchor, onClose, ...menuInput }: MessageMenuProps) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const entries = useMenuEntries(menuInput);
  const { menuPosition, measureOverlay } = useMenuPosition(anchor, entries.length);
  const trackChoice = useMenuChoiceTracker();
  const getFocusProps = useMenuFocus(entries.length);
  const { visible, choose } = useMenuModalState(onClose);

  // `choose` closes the menu before it runs the action, so that the action can open another modal.
  const handlePress = ({ analyticsName, run }: MessageMenuEntry) =>
    choose(() => {
      trackChoice(analyticsName);
      run();
    });

  return (
    <OverlayModal visible={visible} aria-label={t('更多')} onRequestClose={onClose}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('关闭')}
        tabIndex={-1}
        className="absolute inset-0 cursor-default bg-black/[0.28]"
        onLayout={measureOverlay}
        onPress={onClose}
      />
      <View role="menu" aria-label={t('更多')} style={[styles.panel, menuPosition]}>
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
    paddingVertical: MENU_PADDING,
    borderRadius: CORNER_RADIUS,
    boxShadow: '0 18px 48px rgba(0, 0, 0, 0.26), 0 2px 8px rgba(0, 0, 0, 0.1)',
  },
  glass: { ...StyleSheet.absoluteFill, borderRadius: CORNER_RADIUS, overflow: 'hidden' },
});
