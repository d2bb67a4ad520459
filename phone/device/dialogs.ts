import { pause } from './node';
import { contains, isDialog, isWindow, readAll, type View } from './View';
import type { ViewTree } from './ViewTree';

/** Duration of the closing animation of a modal, in milliseconds. */
const FAREWELL = 350;
/** Time until the window of an Android modal gets the focus, in milliseconds. */
const BEHIND = 150;

interface Opened {
  dialog: View;
  /**
   * Tag of the window that presents the modal. On an iPhone, a window presents one modal at a time.
   */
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
 * Simulates the system's modals. An iPhone shows one at a time: a modal that is opened while
 * another one is open or closing never appears. Android shows them all.
 */
export function createDialogs(
  tree: ViewTree,
  platform: 'android' | 'ios',
  onProblem: (problem: string) => void,
) {
  const opened = new Map<number, Opened>();
  const refused = new Set<number>();

  /** An iPhone does not show modals of a covered screen. */
  const find = (view: View, host: number, isCovered = false): Found[] => {
    const inner = isWindow(view) ? view.tag : host;
    const own = isDialog(view) ? [{ dialog: view, host, isCovered }] : [];
    const shown = tree.shown(view);
    const inside = view.children.flatMap((child) =>
      find(child, inner, isCovered || !(isWindow(child) || shown.includes(child))),
    );
    return [...own, ...inside];
  };

  /** Sends an event unless the modal has been unmounted meanwhile. */
  function tell(dialog: View, type: string): void {
    if (tree.everything().some(({ tag }) => tag === dialog.tag)) tree.send(dialog, type);
  }

  const goesAtOnce = ({ dialog }: Opened): boolean =>
    tree.current(dialog).props.animationType === 'none';

  async function come(entry: Opened): Promise<void> {
    const { dialog } = entry;
    if (platform === 'ios' && !goesAtOnce(entry)) {
      onProblem(
        `The system animates this modal. If the app removed it during the animation, it would stay open forever. Let the app animate it instead: "${readAll(dialog)}"`,
      );
    }
    tell(dialog, 'topShow');
    if (platform === 'android') await pause(BEHIND);
    entry.isInFront = true;
  }

  async function close(entry: Opened): Promise<void> {
    const { dialog } = entry;
    const isBelowAnother = [...opened.values()].some(
      (other) => other.host === dialog.tag && !(other.isLeaving && goesAtOnce(other)),
    );
    if (isBelowAnother) {
      onProblem(
        `This modal is removed while another one is open above it, so it stays open forever: "${readAll(dialog)}"`,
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
      const state = other.isLeaving ? 'is still closing' : 'is open';
      onProblem(
        `The modal "${readAll(dialog)}" never appears, because another one ${state}: "${readAll(other.dialog)}"`,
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
    // Close inner modals before outer ones.
    for (const entry of [...opened.values()].reverse()) {
      if (!tags.has(entry.dialog.tag) && !entry.isLeaving) {
        if (platform === 'ios') void close(entry);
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
    /** Whether a modal that is open or closing covers this view. */
    isCoveredByModal: (view: View): boolean =>
      [...opened.values()].some(({ dialog }) => !contains(tree.current(dialog), view)),
    /** Android opens no keyboard for a window that does not have the focus yet. */
    isInFront: (view: View): boolean =>
      ![...opened.values()].some(
        ({ dialog, isInFront }) => !isInFront && contains(tree.current(dialog), view),
      ),
    isAnyClosing: (): boolean => [...opened.values()].some(({ isLeaving }) => isLeaving),
  };
}

export type Dialogs = ReturnType<typeof createDialogs>;
