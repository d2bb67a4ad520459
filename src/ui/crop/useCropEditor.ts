import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import {
  cropToJpeg,
  revokeBrowserImageUrl,
  type CropOptions,
  type MetadataFreeImageUri,
  type RectangleInPixels,
} from '@/platform/images';
import { toast } from '@/platform/toast';
import { getCropAreaInPixels, type CropFrame, type Size } from './cropGeometry';
import { useCropPosition } from './useCropPosition';
import { useImageCropRunner } from './useImageCropRunner';
import { useUprightImage } from './useUprightImage';

/** How the image is cropped. The functions are called in this order. */
interface CropFunctions {
  /** Returns the frame within the editor's area. Everything outside will be cut off. */
  getFrame: (area: Size) => CropFrame;
  /**
   * Returns the size of the image before the user zooms. The size is empty until the image and the
   * area are known.
   */
  getFittedSize: (image: Size | undefined, area: Size, frame: CropFrame) => Size;
  /** Returns the size and quality of the new image. `pixels` is the area to cut out. */
  getCropOptions: (pixels: RectangleInPixels) => CropOptions;
}

interface CropEditorOptions extends CropFunctions {
  uri: string;
  /** Receives the cropped image. Not called after the editor has closed. */
  onConfirm: (uri: MetadataFreeImageUri) => void;
  /** Translation key of the message to the user if loading or cropping fails. */
  failureText: string;
  /** The texts to log if the image cannot be loaded or cropped. */
  warnings: { load: string; crop: string };
  /**
   * The `Toaster` that shows the toasts. Needed if the editor is in a modal, because a modal covers
   * the app's own `Toaster`.
   */
  toastHost?: { providerKey: string };
}

/**
 * State of an editor in which the user moves an image under a frame and crops it. If loading or
 * cropping fails, the editor shows a toast and stays open.
 */
export function useCropEditor({
  uri,
  onConfirm,
  getFrame,
  getFittedSize,
  getCropOptions,
  failureText,
  warnings,
  toastHost,
}: CropEditorOptions) {
  const { t } = useTranslation();
  const reportFailure = (step: keyof typeof warnings, error: unknown) => {
    logger.warning(warnings[step], error);
    toast.error(t(failureText), toastHost);
  };

  const { image, isUnreadable } = useUprightImage(uri, (error) => reportFailure('load', error));

  const [area, setArea] = useState<Size>({ width: 0, height: 0 });
  const frame = getFrame(area);
  const fitted = getFittedSize(image, area, frame);
  const hasImage = fitted.width > 0 && frame.width > 0;
  const { getPosition, gesture, imageStyle, moveImage, isMoved, restore } = useCropPosition({
    fitted,
    frame,
    hasImage,
  });

  const { isBusy, run } = useImageCropRunner(uri);
  /** Crops the image, and passes the result to `onConfirm`. Never rejects. */
  const confirm = async (): Promise<void> => {
    if (!image || !hasImage) return;
    await run(async (isStillCurrent) => {
      try {
        const pixels = getCropAreaInPixels({ image, area, frame, fitted, position: getPosition() });
        const cropped = await cropToJpeg(image.uri, getCropOptions(pixels));
        if (isStillCurrent()) onConfirm(cropped.uri);
        else revokeBrowserImageUrl(cropped.uri);
      } catch (error) {
        if (isStillCurrent()) reportFailure('crop', error);
      }
    });
  };

  return {
    /** What `CropArea` needs to show the image, and to let the user move it. */
    canvas: {
      image,
      isUnreadable,
      frame,
      fitted,
      area,
      onMeasure: setArea,
      gesture,
      imageStyle,
      moveImage,
      isMoved,
      restore,
    },
    isLoading: !image && !isUnreadable,
    canConfirm: hasImage && !isBusy,
    isBusy,
    confirm,
  };
}

export type CropCanvas = ReturnType<typeof useCropEditor>['canvas'];
