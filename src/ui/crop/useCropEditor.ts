import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import {
  cropToJpeg,
  releaseImage,
  type CropOptions,
  type DrawnPicture,
  type PixelArea,
} from '@/platform/images';
import { toast } from '@/platform/toast';
import { mapCropPixels, type CropFrame, type Size } from './cropGeometry';
import { useBakedImage } from './useBakedImage';
import { useCropPlace } from './useCropPlace';

interface CropTask {
  uri: string;
  onConfirm: (uri: DrawnPicture) => void;
  getFrame: (area: Size) => CropFrame;
  /** The picture's size at zoom 1; nothing without picture or area. */
  fit: (image: Size | undefined, area: Size, frame: CropFrame) => Size;
  /** What becomes of the pixels under the frame. */
  cut: (pixels: PixelArea) => CropOptions;
  /** Translation key. */
  failure: string;
  warnings: { load: string; crop: string };
  /** Where its toasts show, when that is not above the whole app. */
  toastHost?: { providerKey: string };
}

/** A picture under a frame, and the way from there to a picture of its own. */
export function useCropEditor({
  uri,
  onConfirm,
  getFrame,
  fit,
  cut,
  failure,
  warnings,
  toastHost,
}: CropTask) {
  const { t } = useTranslation();
  const [area, setArea] = useState<Size>({ width: 0, height: 0 });
  const report = (warning: string, error: unknown) => {
    logger.warning(warning, error);
    toast.error(t(failure), toastHost);
  };
  const [unreadableUri, setUnreadableUri] = useState<string>();
  const image = useBakedImage(uri, (error) => {
    setUnreadableUri(uri);
    report(warnings.load, error);
  });

  const frame = getFrame(area);
  const fitted = fit(image, area, frame);
  const hasImage = fitted.width > 0 && frame.width > 0;
  const minScale = hasImage
    ? Math.max(frame.width / fitted.width, frame.height / fitted.height)
    : 1;
  const place = useCropPlace({
    fittedWidth: fitted.width,
    fittedHeight: fitted.height,
    frameWidth: frame.width,
    frameHeight: frame.height,
    minScale,
  });

  /** Nothing once the editor has closed. */
  const shownUri = useRef<string>(undefined);
  useEffect(() => {
    shownUri.current = uri;
    return () => {
      shownUri.current = undefined;
    };
  }, [uri]);

  const [isBusy, setIsBusy] = useState(false);
  // A second press may come before the button is drawn as busy.
  const isCropping = useRef(false);
  const confirm = async () => {
    if (!image || !hasImage || isCropping.current) return;
    isCropping.current = true;
    const signal = getSessionSignal();
    setIsBusy(true);
    try {
      const { scale, x, y } = place.getPlace();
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
      const cropped = await cropToJpeg(image.uri, cut(pixels));
      if (shownUri.current === uri && !signal.aborted) onConfirm(cropped.uri);
      else releaseImage(cropped.uri);
    } catch (error) {
      if (shownUri.current === uri) report(warnings.crop, error);
    } finally {
      isCropping.current = false;
      setIsBusy(false);
    }
  };

  const isUnreadable = !image && unreadableUri === uri;
  return {
    canvas: { image, isUnreadable, frame, fitted, area, onMeasure: setArea, ...place },
    isLoading: !image && !isUnreadable,
    canConfirm: hasImage && !isBusy,
    isBusy,
    confirm,
  };
}

export type CropCanvas = ReturnType<typeof useCropEditor>['canvas'];
