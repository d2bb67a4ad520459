import { useImperativeHandle, useRef, useState, type Ref } from 'react';
import { View } from 'react-native';
import { logger } from '@/core/diagnostics';
import type { MetadataFreeImageUri } from '@/platform/images';
import { createTaskQueue } from '@/platform/queue';
import { captureViewAsJpeg } from '@/platform/view-capture';
import { APP_ICON, toImageSource, type GroupAvatarItem } from './avatarItems';
import { ImageForViewCapture } from './ImageForViewCapture';
import { GroupAvatarGrid } from './GroupAvatarGrid';
import {
  GROUP_AVATAR_SIZE,
  layOutAvatarImages,
  MAX_GROUP_AVATAR_IMAGES,
} from './layOutAvatarImages';

const JPEG_QUALITY = 0.9;

/** The timeout for loading the images, and for each attempt to capture them, in milliseconds. */
const DRAWING_TIMEOUT_MS = 2500;
const CAPTURE_RETRY_DELAY_MS = 250;

async function rejectAfterTimeout<T>(work: Promise<T>, timeoutMessage: string): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(timeoutMessage)), DRAWING_TIMEOUT_MS);
  });
  try {
    return await Promise.race([work, end]);
  } finally {
    clearTimeout(timer);
  }
}

/** Captures the view. Tries again once after a failure, since the view may not be drawn yet. */
async function captureWithRetry(
  view: View,
  items: readonly GroupAvatarItem[],
): Promise<MetadataFreeImageUri> {
  const capture = () =>
    rejectAfterTimeout(
      captureViewAsJpeg({
        view,
        // Phones capture the view. Browsers cannot do this, so they draw the same images again.
        images: layOutAvatarImages(items.map(toImageSource)),
        fallbackImage: APP_ICON,
        size: GROUP_AVATAR_SIZE,
        quality: JPEG_QUALITY,
      }),
      'group avatar capture timeout',
    );
  try {
    return await capture();
  } catch (error) {
    logger.warning('[group] avatar capture failed, retry', error);
    await new Promise((resolve) => setTimeout(resolve, CAPTURE_RETRY_DELAY_MS));
    return capture();
  }
}

interface GridDrawingProps {
  /** One to four avatars. */
  items: readonly GroupAvatarItem[];
  /** Called when all images have loaded. */
  onReady: (view: View) => void;
}

function GridDrawing({ items, onReady }: GridDrawingProps) {
  const view = useRef<View>(null);
  const loadedCount = useRef(0);
  // Called once for each avatar: when the avatar has loaded, or when the app's icon has replaced a
  // broken avatar.
  const countLoadedImage = () => {
    loadedCount.current += 1;
    if (loadedCount.current === items.length && view.current) onReady(view.current);
  };
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={{ position: 'absolute', left: -1920, top: 0, pointerEvents: 'none' }}
    >
      <GroupAvatarGrid
        ref={view}
        items={items}
        size={GROUP_AVATAR_SIZE}
        ImageComponent={ImageForViewCapture}
        onTileLoadEnd={countLoadedImage}
      />
    </View>
  );
}

export interface OffscreenAvatarGridHandle {
  /**
   * Draws a group avatar from the first four items, and resolves to the image file. Rejects if this
   * fails or takes too long.
   */
  renderToFile: (items: readonly GroupAvatarItem[]) => Promise<MetadataFreeImageUri>;
}

/**
 * Renders group avatars outside the visible part of the screen, and captures them as files. Renders
 * nothing until `renderToFile` is called.
 */
export function OffscreenAvatarGrid({ ref }: { ref: Ref<OffscreenAvatarGridHandle> }) {
  // The group avatar that is being drawn. The `id` is the React key, so that each drawing begins
  // with a new component, which counts its loaded images from 0.
  const [drawing, setDrawing] = useState<GridDrawingProps & { id: number }>();

  useImperativeHandle(ref, () => {
    const enqueue = createTaskQueue();
    let drawingCount = 0;

    async function drawAndCapture(
      items: readonly GroupAvatarItem[],
    ): Promise<MetadataFreeImageUri> {
      const rendering = new Promise<View>((onReady) => {
        drawingCount += 1;
        setDrawing({ id: drawingCount, items, onReady });
      });
      try {
        const view = await rejectAfterTimeout(rendering, 'group avatar image load timeout');
        return await captureWithRetry(view, items);
      } finally {
        setDrawing(undefined);
      }
    }

    return {
      renderToFile: (items) =>
        enqueue(() => drawAndCapture(items.slice(0, MAX_GROUP_AVATAR_IMAGES))),
    };
  }, []);

  if (!drawing) return null;
  return <GridDrawing key={drawing.id} items={drawing.items} onReady={drawing.onReady} />;
}
