import { atom } from 'jotai';
import { useEffect, useRef, useState } from 'react';
import { Image, View } from 'react-native';
import { store, useAtomValue } from '@/core/state';
import { getNearestAddress } from '@/platform/picture-cache';
import { captureView, type PictureSource } from '@/platform/view-capture';
import { appIcon, toPicture, type AvatarItem } from './avatarItems';
import { GroupAvatarGrid } from './GroupAvatarGrid';
import { GRID_SIZE, layPictures } from './layPictures';

const QUALITY = 0.9;

/** In milliseconds: for the pictures to load, and for the view to become one. */
const PATIENCE = 2500;
const PAUSE = 250;

interface Drawing {
  /** Counts the drawings, as each begins with no picture loaded. */
  number: number;
  items: readonly AvatarItem[];
  /** All pictures are in the view. */
  onReady: (view: View) => void;
}

async function within<T>(work: Promise<T>, complaint: string): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const end = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(complaint)), PATIENCE);
  });
  try {
    return await Promise.race([work, end]);
  } finally {
    clearTimeout(timer);
  }
}

interface CapturedPictureProps {
  source: PictureSource;
  onLoad?: () => void;
  onError: () => void;
}

/**
 * Android keeps the app's usual pictures where only its graphics chip reads them, so that no file
 * can be made of them. These it can read. They begin with the files of the usual ones, which are
 * there on a slow line, too.
 */
function CapturedPicture({ source, onLoad, onError }: CapturedPictureProps) {
  const [nearest, setNearest] = useState<PictureSource | undefined>(
    typeof source === 'string' ? undefined : source,
  );
  useEffect(() => {
    if (typeof source === 'string') void getNearestAddress(source).then(setNearest);
  }, [source]);
  if (nearest === undefined) return null;
  return (
    <Image
      key={nearest}
      source={typeof nearest === 'string' ? { uri: nearest } : nearest}
      style={{ width: '100%', height: '100%' }}
      resizeMode="cover"
      // Android would let it come slowly, and the file would show it half way.
      fadeDuration={0}
      accessibilityLabel=""
      onLoad={onLoad}
      onError={() => (nearest === source ? onError() : setNearest(source))}
    />
  );
}

function OffscreenView({ items, onReady }: Omit<Drawing, 'number'>) {
  const view = useRef<View>(null);
  const loaded = useRef(0);
  const countPicture = () => {
    loaded.current += 1;
    if (loaded.current === items.length && view.current) onReady(view.current);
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
        size={GRID_SIZE}
        Picture={CapturedPicture}
        onTileLoadEnd={countPicture}
      />
    </View>
  );
}

/** A place out of sight, where one picture at a time is drawn and made a file. */
export function createOffscreenGrid() {
  const drawingAtom = atom<Drawing | undefined>(undefined);
  let number = 0;

  function OffscreenGrid() {
    const drawing = useAtomValue(drawingAtom);
    if (!drawing) return null;
    const { number, ...view } = drawing;
    return <OffscreenView key={number} {...view} />;
  }

  /** Answers where the file is. The component has to be on the screen. */
  async function draw(items: readonly AvatarItem[]) {
    number += 1;
    try {
      const view = await within(
        new Promise<View>((onReady) => store.set(drawingAtom, { number, items, onReady })),
        'group avatar image load timeout',
      );
      const pictures = layPictures(items.map(toPicture));
      const capture = () =>
        within(
          captureView({ view, pictures, standIn: appIcon, size: GRID_SIZE, quality: QUALITY }),
          'group avatar capture failed',
        );
      return await capture().catch(async () => {
        await new Promise((resolve) => setTimeout(resolve, PAUSE));
        return capture();
      });
    } finally {
      store.set(drawingAtom, undefined);
    }
  }

  return { OffscreenGrid, draw };
}
