import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, View } from 'react-native';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { CropModal } from '@/ui/crop/CropModal';
import { ShapeCropEditor } from '@/ui/crop/ShapeCropEditor';
import { Picture } from '@/ui/icons';
import { Button, ThemedActivityIndicator } from '@/ui/kit';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';
import { usePersonalFeedCover } from './usePersonalFeedCover';

const COVER_HEIGHT = 210;

/**
 * The cover is cropped to 16:9 in the app's own editor, because the system's editor on iPhones
 * supports only squares.
 */
const COVER_CROP_SHAPE = { width: 16, height: 9, radius: 0 };

/** The coloured area at the top of a role's feed. */
export const FeedCoverWithoutImage = () => (
  <View className="bg-primary/25" style={{ height: COVER_HEIGHT }} />
);

/**
 * The area at the top of the user's own feed, with the cover image and a button to change the
 * image.
 */
export function EditableFeedCover({ userId }: { userId: string }) {
  const { t } = useTranslation();
  const { top } = useHeaderPosition();
  const { uri, isChanging, pickCover, crop } = usePersonalFeedCover(userId);
  const pick = () => void pickCover();
  return (
    <View className="bg-primary/25" style={{ height: COVER_HEIGHT }}>
      {uri ? (
        <Image
          source={uri}
          accessibilityLabel=""
          contentFit="cover"
          style={StyleSheet.absoluteFill}
        />
      ) : null}
      {/*
       * Hide this press target from keyboards and screen readers, because the button below does
       * the same.
       */}
      <Pressable aria-hidden tabIndex={-1} style={StyleSheet.absoluteFill} onPress={pick} />
      <Button
        text={t('更换封面')}
        disabled={isChanging}
        slot={
          <View className="mr-1">
            {isChanging ? (
              <ThemedActivityIndicator size={16} color="#ffffff" />
            ) : (
              <Picture width={18} height={14} color="#ffffff" />
            )}
          </View>
        }
        className="absolute right-4 min-h-11 rounded-full bg-black/45 px-3"
        textClassName="text-[14px] leading-5 text-white"
        style={{ top }}
        onPress={pick}
      />
      <CropModal
        uri={crop.uri}
        onRequestClose={crop.onClose}
        onConfirm={(cropped) => void crop.onConfirm(cropped)}
      >
        {(editor) => (
          <ShapeCropEditor
            {...editor}
            shape={COVER_CROP_SHAPE}
            quality={0.95}
            toastHost={{ providerKey: MODAL_TOAST_PROVIDER_KEY }}
            onClose={crop.onClose}
          />
        )}
      </CropModal>
    </View>
  );
}
