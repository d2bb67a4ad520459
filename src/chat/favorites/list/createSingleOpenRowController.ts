/**
 * Creates an object for a list whose rows open with a swipe. All rows share the object, which
 * closes the open row when another row opens.
 */
export function createSingleOpenRowController() {
  const closeFunctionsById = new Map<string, () => void>();
  let openId: string | undefined;
  const closeAll = () => {
    const closeOpenRow = openId === undefined ? undefined : closeFunctionsById.get(openId);
    openId = undefined;
    closeOpenRow?.();
  };
  return {
    addRow(id: string, close: () => void) {
      closeFunctionsById.set(id, close);
    },
    removeRow(id: string) {
      closeFunctionsById.delete(id);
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
      closeFunctionsById.get(id)?.();
    },
    closeAll,
  };
}

export type SingleOpenRowController = ReturnType<typeof createSingleOpenRowController>;
