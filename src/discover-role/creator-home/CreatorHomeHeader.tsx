import { useTranslation } from 'react-i18next';
import { View, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import {
  Avatar,
  BackGlass,
  EditGlass,
  goBackOrToTabs,
  RoleProfileChromeButton,
  type AvatarProps,
} from '@/ui/kit';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';

interface CreatorHomeHeaderProps {
  avatar: AvatarProps['uri'];
  name?: string;
  avatarStyle: AnimatedStyle<ViewStyle>;
  /** Missing on the pages of other creators, which have no edit button. */
  onEdit?: () => void;
}

/**
 * The header of a creator's page. The small avatar fades in when the profile card scrolls out of
 * view.
 */
export function CreatorHomeHeader({ avatar, name, avatarStyle, onEdit }: CreatorHomeHeaderProps) {
  const { t } = useTranslation();
  const { top } = useHeaderPosition();
  return (
    <View
      className="flex-row items-center justify-between px-4 pb-4"
      style={{ paddingTop: top + 2 }}
    >
      <RoleProfileChromeButton accessibilityLabel={t('返回')} onPress={goBackOrToTabs}>
        <BackGlass size={40} />
      </RoleProfileChromeButton>
      <Animated.View aria-hidden pointerEvents="none" style={avatarStyle}>
        <Avatar uri={avatar} size={24} name={name} />
      </Animated.View>
      {onEdit ? (
        <RoleProfileChromeButton accessibilityLabel={t('编辑')} onPress={onEdit}>
          <EditGlass size={40} />
        </RoleProfileChromeButton>
      ) : (
        <View className="h-10 w-10" />
      )}
    </View>
  );
}
