interface SwipeRow {
  close: () => void;
}

/**
 * Creates a manager for rows that open with a swipe. When a row opens, the manager closes the
 * previous one.
 */
export function createSingleSwipedRowEnforcer() {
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
    markOpen(id: string) {
      if (openId !== id) closeAll();
      openId = id;
    },
    markClosed(id: string) {
      if (openId === id) openId = undefined;
    },
    close(id: string) {
      rows.get(id)?.close();
    },
    closeAll,
  };
}

export type SingleSwipedRowEnforcer = ReturnType<typeof createSingleSwipedRowEnforcer>;
