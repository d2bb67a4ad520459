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
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import { favoritesAtom, useAtomValue } from '@/core/state';
import { DANGER_TEXT, OverlayModal, RnBlurView, useChoice } from '@/ui/kit';
import { useMenuFocus } from '@/ui/kit/menu/useMenuFocus';
import { rgbToHex, useTheme } from '@/ui/theme';
import { useMessageContext } from '../MessageContext';
import { getMenuEntries, type MenuState, type MessageMenuEntry } from './menuEntries';
import { MenuIcon } from './MenuIcon';
import { ENTRY_HEIGHT, MENU_PADDING, MENU_WIDTH, placeMenu } from './placeMenu';

interface MessageMenuProps extends Omit<MenuState, 'isFavorite' | 'canEdit' | 'canRecall'> {
  messageId: string;
  /** The middle of the bubble in the window. */
  anchor: { x: number; y: number };
  onClose: () => void;
}

/** The red of the menu's words. */
const DANGER = { light: '#C93B3B', dark: undefined };

/** Android blurs nothing here: the words beneath would shine through. */
const GROUND =
  Platform.OS === 'android'
    ? { light: '#FAFAFA', dark: '#2E2E2E' }
    : { light: 'rgba(250, 250, 250, 0.82)', dark: 'rgba(46, 46, 46, 0.8)' };

/** What can be done with a message at the moment at which its menu opens. */
function useEntries(given: Omit<MessageMenuProps, 'anchor' | 'onClose'>): MessageMenuEntry[] {
  const { message, canFavorite } = useMessageContext();
  const { permissionDetails } = useProfile().profile;
  const favorites = useAtomValue(favoritesAtom);
  const [canRecall] = useState(() => getRecallEligibility(message).canRecall);
  return getMenuEntries({
    ...given,
    canRecall,
    canFavorite,
    canEdit: permissionDetails?.allowDangerousEdit === true,
    isFavorite: favorites.some(({ messageId }) => messageId === given.messageId),
    syncStatus: message.syncStatus,
  });
}

function useReport(messageId: string) {
  const { contact } = useMessageContext();
  return (content: string) =>
    sensorTrack.click('message_action_click', {
      content_info: { id: messageId, type: 'MESSAGE', content },
      ...(contact?.id && {
        page_info: { id: contact.id, title: contact.name, type: 'ROLE' },
      }),
    });
}

/** The open menu of a message. */
export function MessageMenu({ anchor, onClose, ...given }: MessageMenuProps) {
  const { t } = useTranslation();
  const { colors, colorScheme } = useTheme();
  const window = useWindowDimensions();
  const textColor = rgbToHex(colors.text);
  const dangerColor = DANGER[colorScheme] ?? rgbToHex(colors.danger);
  const [screen, setScreen] = useState(window);
  const entries = useEntries(given);
  const report = useReport(given.messageId);
  const focusOf = useMenuFocus(entries.length);
  const { visible, choose } = useChoice(onClose);

  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    setScreen((known) => ({ ...known, width: layout.width, height: layout.height }));

  const press = ({ key, report: content, run }: MessageMenuEntry) =>
    choose(() => {
      report(content);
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
        style={[styles.panel, placeMenu(anchor, screen, entries.length)]}
      >
        <RnBlurView
          intensity={60}
          backgroundColor={GROUND[colorScheme]}
          style={styles.glass}
          className="web:backdrop-blur-[28px] web:backdrop-saturate-150"
        />
        {entries.map((entry, index) => (
          <Pressable
            key={entry.key}
            role="menuitem"
            className="flex-row items-center gap-3 px-5 hover:bg-text/5 active:bg-text/10"
            style={{ height: ENTRY_HEIGHT }}
            onPress={() => press(entry)}
            {...focusOf(index)}
          >
            <View className="h-6 w-7 items-center justify-center">
              <MenuIcon name={entry.key} color={entry.destructive ? dangerColor : textColor} />
            </View>
            <Text
              numberOfLines={1}
              maxFontSizeMultiplier={1.9}
              className={cn('shrink text-[17px]', entry.destructive ? DANGER_TEXT : 'text-text')}
            >
              {t(entry.title)}
            </Text>
          </Pressable>
        ))}
      </View>
    </OverlayModal>
  );
}

const CORNER = 24;

const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    width: MENU_WIDTH,
    minHeight: 60,
    paddingVertical: MENU_PADDING,
    borderRadius: CORNER,
    boxShadow: '0 18px 48px rgba(0, 0, 0, 0.26), 0 2px 8px rgba(0, 0, 0, 0.1)',
  },
  glass: { ...StyleSheet.absoluteFill, borderRadius: CORNER, overflow: 'hidden' },
});
