import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import {
  cropToJpeg,
  revokeBrowserImageUrl,
  type CropOptions,
  type MetadataFreeImage,
  type MetadataFreeImageUri,
  type RectangleInPixels,
} from '@/platform/images';
import { toast } from '@/platform/toast';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import { getCoverSize, getCropAreaInPixels, type CropFrame, type Size } from './cropGeometry';
import { useCropPosition } from './useCropPosition';
import { useUprightImage } from './useUprightImage';

interface CropEditorOptions {
  uri: string;
  /** Returns the crop frame. `area` is the size of the view in which the user moves the image. */
  getFrame: (area: Size) => CropFrame;
  /**
   * What the image just covers at zoom 1. The max zoom is fixed, so "area" lets the user enlarge
   * the image further. The editor always opens with the image just covering the frame.
   */
  coveredAtZoom1: 'area' | 'frame';
  /** Returns the size and quality of the new image. `pixels` is the part of the image to keep. */
  getCropOptions: (pixels: RectangleInPixels) => CropOptions;
  /**
   * Receives the cropped image. In browsers, the receiver must revoke its URL. Not called after the
   * editor has closed.
   */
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
  getFrame,
  coveredAtZoom1,
  getCropOptions,
  onConfirm,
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
  const fitted = getCoverSize(image, coveredAtZoom1 === 'area' ? area : frame);
  const isReady = fitted.width > 0 && frame.width > 0;
  const movement = useCropPosition(fitted, frame);

  const isMounted = useIsMounted();
  const { isBusy, run } = useExclusiveTask();
  /** Crops the image, and passes the result to `onConfirm`. */
  const confirm = (): Promise<void> =>
    run(async () => {
      if (!image || !isReady) return;
      const session = getSessionSignal();
      const isStillOpen = () => isMounted() && !session.aborted;
      const position = movement.getPosition();
      const pixels = getCropAreaInPixels({ image, area, frame, fitted, position });
      let cropped: MetadataFreeImage;
      try {
        cropped = await cropToJpeg(image.uri, getCropOptions(pixels));
      } catch (error) {
        if (isStillOpen()) reportFailure('crop', error);
        return;
      }
      if (isStillOpen()) onConfirm(cropped.uri);
      else revokeBrowserImageUrl(cropped.uri);
    });

  return {
    /** What `CropArea` needs to show the image, and to let the user move it. */
    canvas: {
      /** The image, rotated upright. Undefined until it has loaded. */
      image,
      isUnreadable,
      /** The size of the view in which the user moves the image. Measured by `CropArea`. */
      area,
      setArea,
      /** The part of `area` that the new image will contain. */
      frame,
      /** The size of the image at zoom 1, in points. */
      fitted,
      /** The position and zoom of the image, and the gestures that change them. */
      movement,
    },
    isLoading: !image && !isUnreadable,
    canConfirm: isReady && !isBusy,
    isBusy,
    confirm,
  };
}

export type CropCanvas = ReturnType<typeof useCropEditor>['canvas'];
