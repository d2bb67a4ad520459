/*
 * Shows the avatar with an edit badge as a single button that opens the album. `useAvatarPicker`
 * returns both the function that opens the album and the props of the crop modal, which is
 * rendered beside the button. The component stores no avatar itself, so a new one appears only
 * when the parent passes it back as `avatar`.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import type { Contact } from '@/model';
import type { MetadataFreeImageUri } from '@/platform/images';
import { Edit } from '@/ui/icons';
import { Avatar, Button, GlassBtn } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { AvatarCropModal } from '../crop/AvatarCropModal';
import { useAvatarPicker } from '../review/useAvatarPicker';

interface AvatarButtonProps {
  avatar: Contact['avatar'];
  name: string;
  /**
   * Matters only if `avatar` is empty: a new role then shows `empty-avatar`, while an existing
   * role passes no `uri`.
   */
  isCreate: boolean;
  /** Called with the new avatar that the user has picked and cropped. */
  onPicked: (uri: MetadataFreeImageUri) => void;
}

/**
 * The icon of 19 points and twice the padding of 8.5 make 36, so a radius of 18 gives a circle.
 */
const BADGE_STYLE = { right: 0, bottom: 0, padding: 8.5, borderRadius: 18 };

/** The role's avatar. A press lets the user replace it. */
export const AvatarButton = memo(function AvatarButton({
  avatar,
  name,
  isCreate,
  onPicked,
}: AvatarButtonProps) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const { openAvatarAlbum, cropModal } = useAvatarPicker(onPicked);
  return (
    <>
      <Button
        accessibilityLabel={t('上传头像')}
        className="mb-5 mt-1 self-center overflow-visible rounded-full"
        onPress={() => void openAvatarAlbum()}
      >
        <View className="rounded-full border-4 border-surface bg-surface">
          <Avatar size={120} name={name} uri={avatar || (isCreate ? 'empty-avatar' : undefined)} />
        </View>
        <GlassBtn style={BADGE_STYLE}>
          <Edit size={19} color={FIGMA_COLOR_TOKENS[colorScheme].linePrimary} />
        </GlassBtn>
      </Button>
      <AvatarCropModal {...cropModal} />
    </>
  );
});
