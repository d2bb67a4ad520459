import { pause } from './node';
import { contains, isDialog, isWindow, readAll, type View } from './View';
import type { ViewTree } from './ViewTree';

/** How long a dialog takes to go away. */
const FAREWELL = 350;
/** How long the window of an Android dialog is there before it comes to the front. */
const BEHIND = 150;

interface Opened {
  dialog: View;
  /** The window that presents it; each has one dialog at a time. */
  host: number;
  isInFront: boolean;
  isLeaving: boolean;
}

interface Found {
  dialog: View;
  host: number;
  isCovered: boolean;
}

/**
 * An iPhone shows one dialog at a time: another one that is asked for while the first is up, or still
 * on its way out, never appears. An Android phone shows them all.
 */
export function createDialogs(
  tree: ViewTree,
  platform: 'android' | 'ios',
  onProblem: (problem: string) => void,
) {
  const opened = new Map<number, Opened>();
  const refused = new Set<number>();

  /** An iPhone brings no dialog of a page that another one covers. */
  const find = (view: View, host: number, isCovered = false): Found[] => {
    const inner = isWindow(view) ? view.tag : host;
    const own = isDialog(view) ? [{ dialog: view, host, isCovered }] : [];
    const shown = tree.shown(view);
    const inside = view.children.flatMap((child) =>
      find(child, inner, isCovered || !(isWindow(child) || shown.includes(child))),
    );
    return [...own, ...inside];
  };

  /** Nobody hears of it who has gone meanwhile. */
  function tell(dialog: View, type: string): void {
    if (tree.everything().some(({ tag }) => tag === dialog.tag)) tree.send(dialog, type);
  }

  const goesAtOnce = ({ dialog }: Opened): boolean =>
    tree.current(dialog).props.animationType === 'none';

  async function come(entry: Opened): Promise<void> {
    const { dialog } = entry;
    if (platform === 'ios' && !goesAtOnce(entry)) {
      onProblem(
        `A dialog stays for ever when it is taken away while the system brings it in, so the app has to do that: "${readAll(dialog)}"`,
      );
    }
    tell(dialog, 'topShow');
    if (platform === 'android') await pause(BEHIND);
    entry.isInFront = true;
  }

  async function leave(entry: Opened): Promise<void> {
    const { dialog } = entry;
    const isBelowAnother = [...opened.values()].some(
      (other) => other.host === dialog.tag && !(other.isLeaving && goesAtOnce(other)),
    );
    if (isBelowAnother) {
      onProblem(
        `A dialog that is taken away below another one stays for ever: "${readAll(dialog)}"`,
      );
    }
    entry.isLeaving = true;
    await pause(goesAtOnce(entry) ? 30 : FAREWELL);
    opened.delete(dialog.tag);
    tell(dialog, 'topDismiss');
  }

  function open(dialog: View, host: number): void {
    const other = [...opened.values()].find((entry) => entry.host === host);
    if (platform === 'ios' && other) {
      refused.add(dialog.tag);
      const state = other.isLeaving ? 'is still going away' : 'is up';
      onProblem(
        `A dialog never appears, because another one ${state}: "${readAll(dialog)}" after "${readAll(other.dialog)}"`,
      );
      return;
    }
    const entry = { dialog, host, isInFront: false, isLeaving: false };
    opened.set(dialog.tag, entry);
    void come(entry);
  }

  function update(): void {
    const there = [...tree.roots.values()].flat().flatMap((root) => find(root, root.tag));
    const wanted = there.filter(({ dialog }) => dialog.props.visible !== false);
    const tags = new Set(wanted.map(({ dialog }) => dialog.tag));
    // Inner ones go first.
    for (const entry of [...opened.values()].reverse()) {
      if (!tags.has(entry.dialog.tag) && !entry.isLeaving) {
        if (platform === 'ios') void leave(entry);
        else opened.delete(entry.dialog.tag);
      }
    }
    for (const tag of refused) if (!tags.has(tag)) refused.delete(tag);
    for (const { dialog, host, isCovered } of wanted) {
      const isUp = opened.get(dialog.tag)?.isLeaving === false;
      if (platform === 'ios' && isCovered && !isUp) continue;
      if (!isUp && !refused.has(dialog.tag)) open(dialog, host);
    }
  }

  const isOpen = ({ tag }: View): boolean => opened.get(tag)?.isLeaving === false;
  return {
    update,
    isOpen,
    /** A dialog is up or on its way out, and this view is not in it. */
    isBehindDialog: (view: View): boolean =>
      [...opened.values()].some(({ dialog }) => !contains(tree.current(dialog), view)),
    /** An Android phone gives no keyboard to a window that is not in front yet. */
    isInFront: (view: View): boolean =>
      ![...opened.values()].some(
        ({ dialog, isInFront }) => !isInFront && contains(tree.current(dialog), view),
      ),
    isAnyLeaving: (): boolean => [...opened.values()].some(({ isLeaving }) => isLeaving),
  };
}

export type Dialogs = ReturnType<typeof createDialogs>;
