/*
 * Lays out a crop editor for a frame of a given shape: a bar with a back button, the image area
 * with its mask, and a footer that restores the image or confirms the crop. The state lives in
 * `useCropEditor`. Its `canvas` goes to `CropArea`, which reports its measured size back through
 * `setArea`, and the frame in it goes to `CropMask`.
 */
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { MetadataFreeImageUri } from '@/platform/images';
import { Button, Navbar, ThemedActivityIndicator } from '@/ui/kit';
import { CropArea } from './CropArea';
import { CROP_MAX_EDGE, cropDownscale, fitCropFrame, type Size } from './cropGeometry';
import { CropMask } from './CropMask';
import { PillButton } from './PillButton';
import { useCropEditor } from './useCropEditor';

/**
 * Without the cast, `dashes` would have the type `number[]`, which does not fit the pair that
 * `CropMask` expects.
 */
const OUTLINE_STYLE = { inset: 1, opacity: 0.45, dashes: [7, 5] as [number, number] };

export interface ShapeCropEditorProps {
  uri: string;
  /** Proportions and corner radius of the area that the cropped image will fill. */
  shape: Size & { radius: number };
  /** JPEG quality, 0 to 1. */
  quality?: number;
  /**
   * The `Toaster` that shows the toasts. Needed if the editor is in a modal, because a modal covers
   * the app's own `Toaster`.
   */
  toastHost?: { providerKey: string };
  /**
   * Called by the back button. Confirming does not call it, so the parent has to close the editor
   * itself in `onConfirm`.
   */
  onClose: () => void;
  onConfirm: (uri: MetadataFreeImageUri) => void;
}

export function ShapeCropEditor({
  uri,
  shape,
  quality = 1,
  toastHost,
  onClose,
  onConfirm,
}: ShapeCropEditorProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const { canvas, isLoading, canConfirm, isBusy, confirm } = useCropEditor({
    uri,
    getFrame: ({ width, height }) => fitCropFrame(width, height, shape),
    coveredAtZoom1: 'area',
    // `size` is undefined if `cropDownscale` returns an empty list.
    getCropOptions: (area) => ({
      area,
      size: cropDownscale(area.width, area.height, CROP_MAX_EDGE)[0]?.resize,
      quality,
    }),
    onConfirm,
    failureText: '加载相册失败，请稍后重试',
    warnings: { load: 'Failed to read crop image size:', crop: 'Failed to crop image:' },
    toastHost,
  });
  const { area, frame, movement } = canvas;
  // Converts the radius from the shape's units to the frame's. With a shape 100 wide, a radius of
  // 10 and a frame 300 wide, this gives 30. The mask takes the larger of this and the original
  // radius, so a frame 50 wide gets 10 instead of 5.
  const scaledRadius = (frame.width / shape.width) * shape.radius;

  // `CropArea` hides the mask if the image is unreadable, but the bar and the footer stay, so the
  // user can still go back. The footer's bottom padding is the safe area's inset but at least 12:
  // an inset of 34 gives 34, and 0 gives 12.
  return (
    <View className="flex-1 bg-white dark:bg-background">
      <Navbar transparent className="pb-0" onPressBack={onClose} />
      <CropArea
        canvas={canvas}
        loading={isLoading ? <ThemedActivityIndicator size="large" /> : null}
      >
        <CropMask
          area={area}
          frame={frame}
          radius={Math.round(Math.max(shape.radius, scaledRadius))}
          outline={OUTLINE_STYLE}
        />
      </CropArea>
      <View
        className="flex-row items-center justify-between border-t border-text/10 bg-surface px-4 pt-3"
        style={{ paddingBottom: Math.max(bottom, 12) }}
      >
        <Button
          text={t('还原')}
          disabled={!movement.isMoved}
          className="h-11 min-w-11 px-2"
          textClassName={`text-[16px] ${movement.isMoved ? 'text-text' : 'text-text/30'}`}
          onPress={movement.restore}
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
