import { router, type Href } from 'expo-router';
import { Fragment, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { Path } from 'react-native-svg';
import { sensorTrack } from '@/core/analytics';
import { groupCreateEntryRedDotSeenAtom, useAtom } from '@/core/state';
import { IndexCreateGroupIcon, IndexCreateIcon } from '@/ui/icons';
import { Icon } from '@/ui/icons/Icon';
import { MAX_APP_WIDTH, OverlayModal, runAfterModalCloses } from '@/ui/kit';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';
import { useMenuFocus, type MenuFocusProps } from '@/ui/kit/menu/useMenuFocus';
import { rgbToHex, useTheme } from '@/ui/theme';
import { useAutoClosingMenu } from './useAutoClosingMenu';

/**
 * Distance between the top of the header and the menu, in points. The menu opens below the "+"
 * button.
 */
const MENU_OFFSET = 40;

interface MenuEntryProps {
  focusProps: MenuFocusProps;
  icon: ReactNode;
  text: string;
  textColor: string;
  hasRedDot?: boolean;
  testID?: string;
  onPress: () => void;
}

const MenuEntry = ({
  focusProps,
  icon,
  text,
  textColor,
  hasRedDot,
  testID,
  onPress,
}: MenuEntryProps) => (
  <Pressable
    role="menuitem"
    testID={testID}
    className="min-h-12 flex-row items-center gap-2.5 px-4 py-3 active:opacity-70"
    onPress={onPress}
    {...focusProps}
  >
    <View className="w-5 items-center">{icon}</View>
    <Text className="text-[16px] leading-6" style={{ color: textColor }}>
      {text}
    </Text>
    {hasRedDot ? <View className="ml-auto h-2 w-2 rounded-full bg-danger" /> : null}
  </Pressable>
);

/** The small triangle that points from the menu to the "+" button. */
const MenuArrow = ({ color }: { color: string }) => (
  <View className="absolute -top-2 right-[9px]">
    <Icon width={16} height={8} view={[16, 8]}>
      <Path d="M0 8L8 0L16 8z" fill={color} />
    </Icon>
  </View>
);

const Divider = ({ color }: { color: string }) => (
  <View
    className="mx-4"
    style={{ height: StyleSheet.hairlineWidth, backgroundColor: color, opacity: 0.2 }}
  />
);

interface NewRoleOrGroupMenuParams {
  iconColor: string;
  /** Closes the menu and opens another screen. */
  openAfterClosing: (route: Href) => void;
}

/** Returns the entries of the "+" button's menu, which create a role or a group chat. */
function useNewRoleOrGroupMenuItems({ iconColor, openAfterClosing }: NewRoleOrGroupMenuParams) {
  const { t } = useTranslation();
  const [isRedDotSeen, setIsRedDotSeen] = useAtom(groupCreateEntryRedDotSeenAtom);
  const createGroup = () => {
    if (!isRedDotSeen) setIsRedDotSeen(true);
    sensorTrack.click('group_create_entry_click', { content_info: { content: 'menu' } });
    openAfterClosing('/chat/group/select-members');
  };
  return [
    {
      text: t('创建角色'),
      icon: <IndexCreateIcon size={18} color={iconColor} />,
      onPress: () => openAfterClosing('/chat/roleEditor'),
    },
    {
      text: t('创建群聊'),
      icon: <IndexCreateGroupIcon width={20} height={14} color={iconColor} />,
      hasRedDot: !isRedDotSeen,
      testID: 'role-menu-create-group-button',
      onPress: createGroup,
    },
  ];
}

interface RoleMenuModalProps {
  visible: boolean;
  onClose: () => void;
}

/** The menu of the "+" button above the list of chats. Creates a role or a group chat. */
export function RoleMenuModal({ visible, onClose }: RoleMenuModalProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const textColor = rgbToHex(colors.menuForeground);
  const backgroundColor = rgbToHex(colors.menuBackground);
  const { top } = useHeaderPosition();
  const { menuRef, shouldRender, animatedStyle } = useAutoClosingMenu(visible, onClose);
  const openAfterClosing = (route: Href) => {
    onClose();
    runAfterModalCloses(() => router.push(route));
  };
  const entries = useNewRoleOrGroupMenuItems({ iconColor: textColor, openAfterClosing });
  const getFocusProps = useMenuFocus(entries.length, shouldRender);

  return (
    <OverlayModal visible={shouldRender} animationType="none" onRequestClose={onClose}>
      <View
        className="w-full flex-1 self-center"
        style={{ maxWidth: MAX_APP_WIDTH, pointerEvents: visible ? 'auto' : 'none' }}
      >
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('关闭')}
          tabIndex={-1}
          className="absolute inset-0 cursor-default"
          onPress={onClose}
        />
        <Animated.View
          style={[
            {
              position: 'absolute',
              right: 16,
              top: top + MENU_OFFSET,
              transformOrigin: 'top right',
            },
            animatedStyle,
          ]}
        >
          <MenuArrow color={backgroundColor} />
          <View
            ref={menuRef}
            role="menu"
            aria-label={t('添加联系人')}
            className="overflow-hidden rounded-xl"
            style={{ backgroundColor }}
          >
            {entries.map(({ onPress, ...entry }, index) => (
              <Fragment key={entry.text}>
                {index > 0 ? <Divider color={textColor} /> : null}
                <MenuEntry
                  {...entry}
                  textColor={textColor}
                  focusProps={getFocusProps(index)}
                  onPress={() => {
                    // Ignore the keyboard during the closing animation. `pointerEvents` above only
                    // blocks touches and clicks.
                    if (visible) onPress();
                  }}
                />
              </Fragment>
            ))}
          </View>
        </Animated.View>
      </View>
    </OverlayModal>
  );
}
