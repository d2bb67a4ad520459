interface SwipeRow {
  close: () => void;
}

/** Sees to it that at most one row of a list is swiped open. */
export function createSwipeableManager() {
  const rows = new Map<string, SwipeRow>();
  let openId: string | undefined;
  const closeAll = () => {
    const row = openId === undefined ? undefined : rows.get(openId);
    openId = undefined;
    row?.close();
  };
  return {
    register(id: string, row: SwipeRow | null) {
      if (row) {
        rows.set(id, row);
        return;
      }
      rows.delete(id);
      if (openId === id) openId = undefined;
    },
    noteOpen(id: string) {
      if (openId !== id) closeAll();
      openId = id;
    },
    noteClosed(id: string) {
      if (openId === id) openId = undefined;
    },
    closeAll,
  };
}

export type SwipeableManager = ReturnType<typeof createSwipeableManager>;
