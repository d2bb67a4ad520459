import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { waitWithTimeout } from '@/core/api';
import { createTaskQueue } from '@/platform/queue';
import type { GroupAvatarItem } from './avatarItems';
import { GroupAvatarGrid } from './GroupAvatarGrid';
import { ImageForViewCapture } from './ImageForViewCapture';
import { GROUP_AVATAR_SIZE } from './layOutAvatarImages';

const IMAGE_LOAD_TIMEOUT_MS = 2500;

interface OffscreenGrid {
  /** Used as a React key, so that each grid counts its loaded images from zero. */
  id: number;
  /** The avatars in the grid, from one to four. */
  items: readonly GroupAvatarItem[];
  onLoaded: (view: View) => void;
}

type ShowGrid = (grid: OffscreenGrid | undefined) => void;

/**
 * The `setGrid` functions of all mounted `OffscreenAvatarRenderer` components, in the order in
 * which their screens were opened. Use the last function: only the last screen is visible, and
 * phones do not draw the screens below it.
 */
const mountedRenderers = new Set<ShowGrid>();

const runAfterEarlierGrids = createTaskQueue();
let gridCount = 0;

/**
 * Renders the avatars outside the visible part of the screen, and passes the loaded view to
 * `capture`. Rejects if the images load too slowly, or if no screen contains an
 * `OffscreenAvatarRenderer`.
 */
export function renderOffscreenAvatarGrid<Result>(
  items: readonly GroupAvatarItem[],
  capture: (view: View) => Promise<Result>,
): Promise<Result> {
  return runAfterEarlierGrids(async () => {
    const showGrid = [...mountedRenderers].at(-1);
    if (!showGrid) throw new Error('OffscreenAvatarRenderer is not mounted');
    gridCount += 1;
    const loading = new Promise<View>((onLoaded) => showGrid({ id: gridCount, items, onLoaded }));
    try {
      const view = await waitWithTimeout(loading, IMAGE_LOAD_TIMEOUT_MS);
      if (!view) throw new Error('group avatar image load timeout');
      return await capture(view);
    } finally {
      showGrid(undefined);
    }
  });
}

/** Draws group avatars invisibly. Screens that create group avatars must contain this component. */
export function OffscreenAvatarRenderer() {
  const [grid, setGrid] = useState<OffscreenGrid>();
  useEffect(() => {
    mountedRenderers.add(setGrid);
    return () => {
      mountedRenderers.delete(setGrid);
    };
  }, []);
  return grid ? <OffscreenAvatarGrid key={grid.id} {...grid} /> : null;
}

function OffscreenAvatarGrid({ items, onLoaded }: Omit<OffscreenGrid, 'id'>) {
  const view = useRef<View>(null);
  const loadedCount = useRef(0);
  const countLoadedImage = () => {
    loadedCount.current += 1;
    if (loadedCount.current === items.length && view.current) onLoaded(view.current);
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
