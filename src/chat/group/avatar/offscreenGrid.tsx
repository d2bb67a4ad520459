import { atom } from 'jotai';
import { useRef } from 'react';
import { View } from 'react-native';
import { store, useAtomValue } from '@/core/state';
import type { RedrawnImageUri } from '@/platform/images';
import { captureView } from '@/platform/view-capture';
import { APP_ICON, toImageSource, type AvatarItem } from './avatarItems';
import { CapturableImage } from './CapturableImage';
import { GroupAvatarGrid } from './GroupAvatarGrid';
import { GROUP_AVATAR_SIZE, layOutImages } from './layOutImages';

const JPEG_QUALITY = 0.9;

/** How long to wait for the images to load, and then for each capture, in milliseconds. */
const DRAWING_TIMEOUT_MS = 2500;
/** The delay before the second attempt to capture the view, in milliseconds. */
const CAPTURE_RETRY_DELAY_MS = 250;

interface GridDrawing {
  /**
   * Used as the React key, so that each drawing mounts a new view, which counts its loaded images
   * from 0.
   */
  drawingId: number;
  items: readonly AvatarItem[];
  /** Called when all images have loaded. */
  onReady: (view: View) => void;
}

/** Resolves to the result of `work`, or rejects if that takes longer than `DRAWING_TIMEOUT_MS`. */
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

function OffscreenDrawing({ items, onReady }: Omit<GridDrawing, 'drawingId'>) {
  const view = useRef<View>(null);
  const loadedCount = useRef(0);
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
        ImageComponent={CapturableImage}
        onTileLoadEnd={countLoadedImage}
      />
    </View>
  );
}

/** Captures the view. Tries again once after a failure, since the view may not be drawn yet. */
async function captureWithRetry(
  view: View,
  items: readonly AvatarItem[],
): Promise<RedrawnImageUri> {
  const images = layOutImages(items.map(toImageSource));
  const options = {
    view,
    images,
    fallbackImage: APP_ICON,
    size: GROUP_AVATAR_SIZE,
    quality: JPEG_QUALITY,
  };
  try {
    return await rejectAfterTimeout(captureView(options), 'group avatar capture failed');
  } catch {
    await new Promise((resolve) => setTimeout(resolve, CAPTURE_RETRY_DELAY_MS));
    return rejectAfterTimeout(captureView(options), 'group avatar capture failed');
  }
}

/**
 * Creates a component that renders group avatars off-screen, and a function that captures them as
 * files, one after another. Call this once for each screen: the component renders only what its own
 * `renderToFile` captures.
 */
export function createOffscreenGrid() {
  const drawingAtom = atom<GridDrawing | undefined>(undefined);
  let drawingCount = 0;
  /** Resolves when the last requested capture has ended. The next capture waits for this. */
  let lastCapture: Promise<unknown> = Promise.resolve();

  function OffscreenGrid() {
    const drawing = useAtomValue(drawingAtom);
    if (!drawing) return null;
    const { drawingId, ...view } = drawing;
    return <OffscreenDrawing key={drawingId} {...view} />;
  }

  async function drawAndCapture(items: readonly AvatarItem[]): Promise<RedrawnImageUri> {
    const rendering = new Promise<View>((onReady) => {
      drawingCount += 1;
      store.set(drawingAtom, { drawingId: drawingCount, items, onReady });
    });
    try {
      const view = await rejectAfterTimeout(rendering, 'group avatar image load timeout');
      return await captureWithRetry(view, items);
    } finally {
      store.set(drawingAtom, undefined);
    }
  }

  /**
   * Renders an avatar and resolves to the captured file. `OffscreenGrid` must be mounted. Rejects
   * if an image does not load in time or the capture fails.
   */
  function renderToFile(items: readonly AvatarItem[]): Promise<RedrawnImageUri> {
    const capture = lastCapture.then(() => drawAndCapture(items));
    lastCapture = capture.catch(() => undefined);
    return capture;
  }

  return { OffscreenGrid, renderToFile };
}
