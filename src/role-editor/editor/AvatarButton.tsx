import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { Contact } from '@/model';
import { Edit } from '@/ui/icons';
import { Avatar, Button, GlassBtn } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

interface AvatarButtonProps {
  avatar: Contact['avatar'];
  name: string;
  isCreate: boolean;
  onPress: () => void;
}

const BADGE_STYLE = { right: 0, bottom: 0, padding: 8.5, borderRadius: 18 };

export const AvatarButton = memo(function AvatarButton({
  avatar,
  name,
  isCreate,
  onPress,
}: AvatarButtonProps) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  return (
    <Button
      accessibilityLabel={t('上传头像')}
      className="mb-5 mt-1 self-center overflow-visible rounded-full"
      onPress={onPress}
    >
      <View className="rounded-full border-4 border-surface bg-surface">
        <Avatar size={120} name={name} uri={avatar || (isCreate ? 'empty-avatar' : undefined)} />
      </View>
      <GlassBtn style={BADGE_STYLE}>
        <Edit size={19} color={FIGMA_COLOR_TOKENS[colorScheme].linePrimary} />
      </GlassBtn>
    </Button>
  );
});
