import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import {
  cropToJpeg,
  releaseImage,
  type AreaInPixels,
  type CropOptions,
  type RedrawnImageUri,
} from '@/platform/images';
import { toast } from '@/platform/toast';
import { mapCropPixels, type CropFrame, type Size } from './cropGeometry';
import type { CropBounds, CropPosition } from './cropPosition';
import { useCropPosition } from './useCropPosition';
import { useCropTask } from './useCropTask';
import { useUprightImage } from './useUprightImage';

interface CropEditorOptions {
  uri: string;
  /** Receives the cropped image. Not called after the editor has closed. */
  onConfirm: (uri: RedrawnImageUri) => void;
  // The next three functions define how the image is cropped. They are called in this order, each
  // with the result of the previous one.
  /** Returns the frame within the editor's area. Everything outside will be cut off. */
  getFrame: (area: Size) => CropFrame;
  /**
   * Returns the image's size at zoom 1, or an empty size while the image or the area is missing.
   */
  getFittedSize: (image: Size | undefined, area: Size, frame: CropFrame) => Size;
  /** Returns the size and quality of the new image. `pixels` is the area to cut out. */
  getCropOptions: (pixels: AreaInPixels) => CropOptions;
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
 * Returns how far the image can be moved and zoomed. The result is memoized, because new bounds
 * reset the image.
 */
const useCropBounds = (fitted: Size, frame: CropFrame, hasImage: boolean): CropBounds =>
  useMemo(
    () => ({
      fittedWidth: fitted.width,
      fittedHeight: fitted.height,
      frameWidth: frame.width,
      frameHeight: frame.height,
      minScale: hasImage ? Math.max(frame.width / fitted.width, frame.height / fitted.height) : 1,
    }),
    [fitted.width, fitted.height, frame.width, frame.height, hasImage],
  );

interface ShownImage {
  image: Size;
  area: Size;
  frame: CropFrame;
  fitted: Size;
  position: CropPosition;
}

/** Returns the pixels of the image that are under the frame. */
const getPixelsInFrame = ({ image, area, frame, fitted, position }: ShownImage): AreaInPixels =>
  mapCropPixels({
    areaWidth: area.width,
    areaHeight: area.height,
    fittedWidth: fitted.width,
    fittedHeight: fitted.height,
    scale: position.scale,
    tx: position.x,
    ty: position.y,
    frameX: frame.x,
    frameY: frame.y,
    frameWidth: frame.width,
    frameHeight: frame.height,
    imageWidth: image.width,
    imageHeight: image.height,
  });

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

  const [unreadableUri, setUnreadableUri] = useState<string>();
  const image = useUprightImage(uri, (error) => {
    setUnreadableUri(uri);
    reportFailure('load', error);
  });
  const isUnreadable = !image && unreadableUri === uri;

  const [area, setArea] = useState<Size>({ width: 0, height: 0 });
  const frame = getFrame(area);
  const fitted = getFittedSize(image, area, frame);
  const hasImage = fitted.width > 0 && frame.width > 0;
  const cropPosition = useCropPosition(useCropBounds(fitted, frame, hasImage));

  const { isBusy, run } = useCropTask(uri);
  /** Crops the image, and passes the result to `onConfirm`. Never rejects. */
  const confirm = async (): Promise<void> => {
    if (!image || !hasImage) return;
    await run(async (isStillCurrent) => {
      try {
        const position = cropPosition.getPosition();
        const pixels = getPixelsInFrame({ image, area, frame, fitted, position });
        const cropped = await cropToJpeg(image.uri, getCropOptions(pixels));
        if (isStillCurrent()) onConfirm(cropped.uri);
        else releaseImage(cropped.uri);
      } catch (error) {
        if (isStillCurrent()) reportFailure('crop', error);
      }
    });
  };

  return {
    canvas: { image, isUnreadable, frame, fitted, area, onMeasure: setArea, ...cropPosition },
    isLoading: !image && !isUnreadable,
    canConfirm: hasImage && !isBusy,
    isBusy,
    confirm,
  };
}

export type CropCanvas = ReturnType<typeof useCropEditor>['canvas'];
