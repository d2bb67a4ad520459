import { atom } from 'jotai';
import { useEffect, useRef, useState } from 'react';
import { Image, View } from 'react-native';
import { store, useAtomValue } from '@/core/state';
import type { RedrawnImageUri } from '@/platform/images';
import { getCachedImageUri } from '@/platform/image-cache';
import { captureView, type ImageSource } from '@/platform/view-capture';
import { APP_ICON, toImageSource, type AvatarItem } from './avatarItems';
import { GroupAvatarGrid } from './GroupAvatarGrid';
import { GROUP_AVATAR_SIZE, layOutImages } from './layOutImages';

const JPEG_QUALITY = 0.9;

/** How long to wait for the images to load, and then for each capture, in milliseconds. */
const TIMEOUT_MS = 2500;
/** The delay before the second attempt to capture the view, in milliseconds. */
const RETRY_DELAY_MS = 250;

interface GridDrawing {
  /**
   * The React key. Each drawing mounts a new view, which counts its loaded images from 0.
   */
  drawingId: number;
  items: readonly AvatarItem[];
  /** Called when all images have loaded. */
  onReady: (view: View) => void;
}

/** Resolves to the result of the work. Rejects if the work takes longer than `TIMEOUT_MS`. */
async function rejectAfterTimeout<T>(work: Promise<T>, timeoutMessage: string): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(timeoutMessage)), TIMEOUT_MS);
  });
  try {
    return await Promise.race([work, end]);
  } finally {
    clearTimeout(timer);
  }
}

interface CapturableImageProps {
  source: ImageSource;
  onLoad?: () => void;
  onError: () => void;
}

/**
 * Returns the cached file of an image, which needs no network. If that file is gone, `showOriginal`
 * shows the original source instead. `currentSource` is undefined while the cache is being
 * searched.
 */
function useCachedImageSource(source: ImageSource) {
  // Stored together with the source, so that the file of an earlier source is ignored. The source
  // changes if the app's icon replaces a broken avatar.
  const [found, setFound] = useState<{ source: ImageSource; currentSource: ImageSource }>();
  useEffect(() => {
    if (typeof source !== 'string') return undefined;
    let isStale = false;
    void getCachedImageUri(source).then((uri) => {
      if (!isStale) setFound({ source, currentSource: uri });
    });
    return () => {
      isStale = true;
    };
  }, [source]);

  const foundSource = found?.source === source ? found.currentSource : undefined;
  return {
    // Images that are part of the app need no cache.
    currentSource: typeof source === 'string' ? foundSource : source,
    showOriginal: () => setFound({ source, currentSource: source }),
  };
}

/**
 * An image that can be captured into a file. On Android, the app's usual images are hardware
 * bitmaps, whose pixels cannot be read.
 */
function CapturableImage({ source, onLoad, onError }: CapturableImageProps) {
  const { currentSource, showOriginal } = useCachedImageSource(source);
  if (currentSource === undefined) return null;
  return (
    <Image
      key={currentSource}
      source={typeof currentSource === 'string' ? { uri: currentSource } : currentSource}
      style={{ width: '100%', height: '100%' }}
      resizeMode="cover"
      // Turn off Android's fade-in, because the capture could show a half-transparent image.
      fadeDuration={0}
      accessibilityLabel=""
      onLoad={onLoad}
      onError={currentSource === source ? onError : showOriginal}
    />
  );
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
    await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
    return rejectAfterTimeout(captureView(options), 'group avatar capture failed');
  }
}

/**
 * Creates a component that renders group avatars off-screen, and a function that captures them as
 * files. Avatars are captured one after another.
 */
export function createOffscreenGrid() {
  const drawingAtom = atom<GridDrawing | undefined>(undefined);
  let drawingCount = 0;
  /** Resolves when no avatar is being captured. */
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
