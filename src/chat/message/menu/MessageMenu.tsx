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
import { getRecallEligibility } from '@/ai';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import { favoritesAtom, useAtomValue } from '@/core/state';
import { DANGER_TEXT_CLASS, OverlayModal, RnBlurView, useMenuChoice } from '@/ui/kit';
import { useMenuFocus } from '@/ui/kit/menu/useMenuFocus';
import { rgbToHex, useTheme } from '@/ui/theme';
import { useMessageContext } from '../MessageContext';
import { getMenuEntries, type MessageMenuEntry, type MessageMenuState } from './menuEntries';
import { MenuIcon } from './MenuIcon';
import { getMenuPosition, MENU_ENTRY_HEIGHT, MENU_PADDING, MENU_WIDTH } from './getMenuPosition';

interface MessageMenuProps extends Omit<MessageMenuState, 'isFavorite' | 'canEdit' | 'canRecall'> {
  messageId: string;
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

/**
 * Returns the menu's buttons. Messages can be recalled only for a limited time. This time is
 * checked only when the menu opens, so the button stays visible if the time expires while the menu
 * is open.
 */
function useMenuEntries(
  menuProps: Omit<MessageMenuProps, 'anchor' | 'onClose'>,
): MessageMenuEntry[] {
  const { message, canFavorite } = useMessageContext();
  const { permissionDetails } = useProfile().profile;
  const favorites = useAtomValue(favoritesAtom);
  const [canRecall] = useState(() => getRecallEligibility(message).canRecall);
  return getMenuEntries({
    ...menuProps,
    canRecall,
    canFavorite,
    canEdit: permissionDetails?.allowDangerousEdit === true,
    isFavorite: favorites.some(({ messageId }) => messageId === menuProps.messageId),
    syncStatus: message.syncStatus,
  });
}

/**
 * Returns a function that sends an analytics event about the menu button that the user has pressed.
 */
function useTrackMenuChoice(messageId: string) {
  const { contact } = useMessageContext();
  return (content: string) => {
    const properties: AnalyticsProperties = {
      content_info: { id: messageId, type: 'MESSAGE', content },
    };
    if (contact?.id) {
      properties.page_info = { id: contact.id, title: contact.name, type: 'ROLE' };
    }
    sensorTrack.click('message_action_click', properties);
  };
}

export function MessageMenu({ anchor, onClose, ...menuProps }: MessageMenuProps) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const window = useWindowDimensions();
  const textColor = rgbToHex(colors.text);
  const dangerColor = DANGER_COLORS[colorScheme] ?? rgbToHex(colors.danger);
  const [overlaySize, setOverlaySize] = useState(window);
  const entries = useMenuEntries(menuProps);
  const reportChoice = useTrackMenuChoice(menuProps.messageId);
  const getFocusProps = useMenuFocus(entries.length);
  const { visible, choose } = useMenuChoice(onClose);

  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    setOverlaySize((previous) => ({ ...previous, width: layout.width, height: layout.height }));

  const handlePress = ({ key, report, run }: MessageMenuEntry) =>
    choose(() => {
      reportChoice(report);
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
          <Pressable
            key={entry.key}
            role="menuitem"
            className="flex-row items-center gap-3 px-5 hover:bg-text/5 active:bg-text/10"
            style={{ height: MENU_ENTRY_HEIGHT }}
            onPress={() => handlePress(entry)}
            {...getFocusProps(index)}
          >
            <View className="h-6 w-7 items-center justify-center">
              <MenuIcon name={entry.key} color={entry.destructive ? dangerColor : textColor} />
            </View>
            <Text
              numberOfLines={1}
              maxFontSizeMultiplier={1.9}
              className={cn(
                'shrink text-[17px]',
                entry.destructive ? DANGER_TEXT_CLASS : 'text-text',
              )}
            >
              {t(entry.title)}
            </Text>
          </Pressable>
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
