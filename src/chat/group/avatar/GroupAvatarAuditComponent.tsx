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
  /** A new React key for each grid, which resets the count of loaded images. */
  id: number;
  /** The members' avatars that the group avatar consists of, at most four. */
  items: readonly GroupAvatarItem[];
  onLoaded: (view: View) => void;
}

/**
 * The state setters of all mounted `GroupAvatarAuditComponent`s. Only the last setter is used: its
 * screen is in front, and phones do not draw covered screens.
 */
const mountedSetters = new Set<(grid: OffscreenGrid | undefined) => void>();

const runAfterEarlierGrids = createTaskQueue();
let gridCount = 0;

/**
 * Draws the avatars outside the visible part of the screen, and then calls `capture`. Rejects if
 * the images load too slowly, or if no screen contains a `GroupAvatarAuditComponent`.
 */
export function renderOffscreenAvatarGrid<Result>(
  items: readonly GroupAvatarItem[],
  capture: (view: View) => Promise<Result>,
): Promise<Result> {
  return runAfterEarlierGrids(async () => {
    const setGrid = [...mountedSetters].at(-1);
    if (!setGrid) throw new Error('GroupAvatarAuditComponent is not mounted');
    gridCount += 1;
    const loading = new Promise<View>((onLoaded) => setGrid({ id: gridCount, items, onLoaded }));
    try {
      const view = await waitWithTimeout(loading, IMAGE_LOAD_TIMEOUT_MS);
      if (!view) throw new Error('group avatar image load timeout');
      return await capture(view);
    } finally {
      setGrid(undefined);
    }
  });
}

/**
 * The invisible place where group avatars are drawn. Each screen that creates group avatars must
 * contain this component.
 */
export function GroupAvatarAuditComponent() {
  const [grid, setGrid] = useState<OffscreenGrid>();
  useEffect(() => {
    mountedSetters.add(setGrid);
    return () => {
      mountedSetters.delete(setGrid);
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
        // Called once for each avatar, even if the avatar is broken and the app's icon replaces it.
        onTileLoadEnd={countLoadedImage}
      />
    </View>
  );
}
