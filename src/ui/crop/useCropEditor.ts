import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import {
  cropToJpeg,
  releaseImage,
  type CropOptions,
  type PixelArea,
  type RedrawnImageUri,
} from '@/platform/images';
import { toast } from '@/platform/toast';
import { mapCropPixels, type CropFrame, type Size } from './cropGeometry';
import { useUprightImage } from './useUprightImage';
import { useCropPosition } from './useCropPosition';

interface CropEditorOptions {
  uri: string;
  /** Receives the cropped image. Not called after the editor has closed. */
  onConfirm: (uri: RedrawnImageUri) => void;
  /** Returns the frame within the editor's area. Everything outside will be cut off. */
  getFrame: (area: Size) => CropFrame;
  /**
   * Returns the image's size at zoom 1, or an empty size while the image or the area is missing.
   */
  getFittedSize: (image: Size | undefined, area: Size, frame: CropFrame) => Size;
  /** Returns the size and quality of the new image. `pixels` is the area to cut out. */
  getCropOptions: (pixels: PixelArea) => CropOptions;
  /** Translation key of the message to the user if loading or cropping fails. */
  failureText: string;
  /** The texts to log if the image cannot be loaded or cropped. */
  warnings: { load: string; crop: string };
  /**
   * Selects the component that shows the toasts. Needed if the editor is in a modal, because a
   * modal covers the app's own toasts.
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
  const [area, setArea] = useState<Size>({ width: 0, height: 0 });
  const reportFailure = (warning: string, error: unknown) => {
    logger.warning(warning, error);
    toast.error(t(failureText), toastHost);
  };
  const [unreadableUri, setUnreadableUri] = useState<string>();
  const image = useUprightImage(uri, (error) => {
    setUnreadableUri(uri);
    reportFailure(warnings.load, error);
  });

  const frame = getFrame(area);
  const fitted = getFittedSize(image, area, frame);
  const hasImage = fitted.width > 0 && frame.width > 0;
  const minScale = hasImage
    ? Math.max(frame.width / fitted.width, frame.height / fitted.height)
    : 1;
  const cropPosition = useCropPosition({
    fittedWidth: fitted.width,
    fittedHeight: fitted.height,
    frameWidth: frame.width,
    frameHeight: frame.height,
    minScale,
  });

  /**
   * URI of the image in the editor, or undefined after the editor has closed. If this changes while
   * `confirm` crops an image, the result is discarded.
   */
  const shownUri = useRef<string>(undefined);
  useEffect(() => {
    shownUri.current = uri;
    return () => {
      shownUri.current = undefined;
    };
  }, [uri]);

  const [isBusy, setIsBusy] = useState(false);
  // Whether a crop is running. Unlike the state `isBusy`, this ref changes immediately, so it also
  // blocks a second press before the next render.
  const isCropping = useRef(false);
  const confirm = async () => {
    if (!image || !hasImage || isCropping.current) return;
    isCropping.current = true;
    const sessionSignal = getSessionSignal();
    setIsBusy(true);
    try {
      const { scale, x, y } = cropPosition.getPosition();
      const pixels = mapCropPixels({
        areaWidth: area.width,
        areaHeight: area.height,
        fittedWidth: fitted.width,
        fittedHeight: fitted.height,
        scale,
        tx: x,
        ty: y,
        frameX: frame.x,
        frameY: frame.y,
        frameWidth: frame.width,
        frameHeight: frame.height,
        imageWidth: image.width,
        imageHeight: image.height,
      });
      const cropped = await cropToJpeg(image.uri, getCropOptions(pixels));
      if (shownUri.current === uri && !sessionSignal.aborted) onConfirm(cropped.uri);
      else releaseImage(cropped.uri);
    } catch (error) {
      if (shownUri.current === uri) reportFailure(warnings.crop, error);
    } finally {
      isCropping.current = false;
      setIsBusy(false);
    }
  };

  const isUnreadable = !image && unreadableUri === uri;
  return {
    canvas: { image, isUnreadable, frame, fitted, area, onMeasure: setArea, ...cropPosition },
    isLoading: !image && !isUnreadable,
    canConfirm: hasImage && !isBusy,
    isBusy,
    confirm,
  };
}

export type CropCanvas = ReturnType<typeof useCropEditor>['canvas'];
