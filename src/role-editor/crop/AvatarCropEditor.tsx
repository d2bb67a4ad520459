/*
 * Shows a photo behind a circular mask and delivers a square image of it. `useCropEditor` receives
 * the frame, the output options and the messages. It returns the `canvas` that the crop area and
 * the mask share, and the state and the action of the confirm button.
 */
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { MetadataFreeImageUri } from '@/platform/images';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { Button } from '@/ui/kit';
import { CropArea } from '@/ui/crop/CropArea';
import { getAvatarCropFrame } from '@/ui/crop/cropGeometry';
import { CropMask } from '@/ui/crop/CropMask';
import { PillButton } from '@/ui/crop/PillButton';
import { useCropEditor } from '@/ui/crop/useCropEditor';

/**
 * Passed as both the width and the height of the output, so the cropped area must be square to
 * keep its proportions.
 */
const AVATAR_SIZE_PX = 512;

const CIRCLE_OUTLINE = { inset: 0, opacity: 0.55, dashes: [6, 5] as [number, number] };

interface AvatarCropEditorProps {
  uri: string;
  onCancel: () => void;
  onConfirm: (uri: MetadataFreeImageUri) => void;
}

/** Crops a photo to a square. A circle marks the part that is visible in an avatar. */
export function AvatarCropEditor({ uri, onCancel, onConfirm }: AvatarCropEditorProps) {
  const { t } = useTranslation();
  const { top, bottom } = useSafeAreaInsets();
  const { canvas, canConfirm, isBusy, confirm } = useCropEditor({
    uri,
    onConfirm,
    getFrame: getAvatarCropFrame,
    coveredAtZoom1: 'frame',
    // Uses the shorter side twice, so that an area whose sides differ slightly is not distorted by
    // the square output. For example, 300 by 299.5 becomes 299.5 by 299.5. The origin stays, so
    // the surplus is lost at the right or bottom edge.
    getCropOptions: ({ originX, originY, width, height }) => {
      const side = Math.min(width, height);
      return {
        area: { originX, originY, width: side, height: side },
        size: { width: AVATAR_SIZE_PX, height: AVATAR_SIZE_PX },
        quality: 0.92,
      };
    },
    failureText: '图片处理失败，请重试',
    warnings: {
      load: 'Failed to read avatar crop image size:',
      crop: 'Failed to crop avatar:',
    },
    toastHost: { providerKey: MODAL_TOAST_PROVIDER_KEY },
  });
  const { area, frame } = canvas;

  // The buttons keep at least 16 points below them: an inset of 34 gives 34, and an inset of 0
  // gives 16.
  return (
    <View className="flex-1 bg-white dark:bg-background" style={{ paddingTop: top }}>
      <CropArea canvas={canvas}>
        <CropMask area={area} frame={frame} radius={frame.width / 2} outline={CIRCLE_OUTLINE} />
      </CropArea>
      <View
        className="flex-row items-center justify-between px-4 pt-4"
        style={{ paddingBottom: Math.max(bottom, 16) }}
      >
        <Button
          text={t('取消')}
          hitSlop={8}
          className="h-11 min-w-11 px-2"
          textClassName="text-[16px] text-text"
          onPress={onCancel}
        />
        <PillButton
          text={t('确定')}
          isBusy={isBusy}
          disabled={!canConfirm}
          onPress={() => void confirm()}
        />
      </View>
    </View>
  );
}
