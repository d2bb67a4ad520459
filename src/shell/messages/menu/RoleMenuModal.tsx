import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { Path } from 'react-native-svg';
import { sensorTrack } from '@/core/analytics';
import { groupCreateEntryRedDotSeenAtom, useAtom } from '@/core/state';
import { IndexCreateGroupIcon, IndexCreateIcon } from '@/ui/icons';
import { Icon } from '@/ui/icons/Icon';
import { afterModal, COLUMN_WIDTH, OverlayModal } from '@/ui/kit';
import { useHeaderPlace } from '@/ui/kit/headerPlace';
import { useMenuFocus } from '@/ui/kit/menu/useMenuFocus';
import { rgbToHex, useTheme } from '@/ui/theme';
import { useFleetingMenu } from './useFleetingMenu';

/** From the top of the header's row to below its button. */
const BELOW_BUTTON = 40;

interface EntryProps {
  focus: ReturnType<ReturnType<typeof useMenuFocus>>;
  icon: ReactNode;
  text: string;
  ink: string;
  hasNews?: boolean;
  testID?: string;
  onPress: () => void;
}

const Entry = ({ focus, icon, text, ink, hasNews, testID, onPress }: EntryProps) => (
  <Pressable
    role="menuitem"
    testID={testID}
    className="min-h-12 flex-row items-center gap-2.5 px-4 py-3 active:opacity-70"
    onPress={onPress}
    {...focus}
  >
    <View className="w-5 items-center">{icon}</View>
    <Text className="text-[16px] leading-6" style={{ color: ink }}>
      {text}
    </Text>
    {hasNews ? <View className="ml-auto h-2 w-2 rounded-full bg-danger" /> : null}
  </Pressable>
);

interface RoleMenuModalProps {
  visible: boolean;
  onClose: () => void;
}

/** Hangs below the button that opens it, and offers what can be created. */
export function RoleMenuModal({ visible, onClose }: RoleMenuModalProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { top } = useHeaderPlace();
  const { menu, isThere, motion } = useFleetingMenu(visible, onClose);
  const focusOf = useMenuFocus(2, isThere);

  // A second press may still meet the menu on its way out.
  const createRole = () => {
    if (!visible) return;
    onClose();
    afterModal(() => router.push('/chat/roleEditor'));
  };
  const [isGroupSeen, setIsGroupSeen] = useAtom(groupCreateEntryRedDotSeenAtom);
  const createGroup = () => {
    if (!visible) return;
    if (!isGroupSeen) setIsGroupSeen(true);
    sensorTrack.click('group_create_entry_click', { content_info: { content: 'menu' } });
    onClose();
    afterModal(() => router.push('/chat/group/select-members'));
  };
  const ink = rgbToHex(colors.menuForeground);
  const ground = rgbToHex(colors.menuBackground);

  return (
    <OverlayModal visible={isThere} animationType="none" onRequestClose={onClose}>
      <View
        className="w-full flex-1 self-center"
        style={{ maxWidth: COLUMN_WIDTH, pointerEvents: visible ? 'auto' : 'none' }}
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
              top: top + BELOW_BUTTON,
              transformOrigin: 'top right',
            },
            motion,
          ]}
        >
          <View className="absolute -top-2 right-[9px]">
            <Icon width={16} height={8} view={[16, 8]}>
              <Path d="M0 8L8 0L16 8z" fill={ground} />
            </Icon>
          </View>
          <View
            ref={menu}
            role="menu"
            aria-label={t('添加联系人')}
            className="overflow-hidden rounded-xl"
            style={{ backgroundColor: ground }}
          >
            <Entry
              focus={focusOf(0)}
              icon={<IndexCreateIcon size={18} color={ink} />}
              text={t('创建角色')}
              ink={ink}
              onPress={createRole}
            />
            <View
              className="mx-4"
              style={{ height: StyleSheet.hairlineWidth, backgroundColor: ink, opacity: 0.2 }}
            />
            <Entry
              focus={focusOf(1)}
              icon={<IndexCreateGroupIcon width={20} height={14} color={ink} />}
              text={t('创建群聊')}
              ink={ink}
              hasNews={!isGroupSeen}
              testID="role-menu-create-group-button"
              onPress={createGroup}
            />
          </View>
        </Animated.View>
      </View>
    </OverlayModal>
  );
}
