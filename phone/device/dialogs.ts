import { pause } from './node';
import { contains, isDialog, isWindow, readAll, type View } from './View';
import type { ViewTree } from './ViewTree';

/** How long a dialog takes to come, and to go away. */
const FADE = 350;

interface Opened {
  dialog: View;
  /** The window that presents it; each has one dialog at a time. */
  host: number;
  /** One that is taken away meanwhile stays over the app for ever. */
  isComing: boolean;
  isLeaving: boolean;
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

  const find = (view: View, host: number): { dialog: View; host: number }[] => {
    const inner = isWindow(view) ? view.tag : host;
    const own = isDialog(view) ? [{ dialog: view, host }] : [];
    return [...own, ...view.children.flatMap((child) => find(child, inner))];
  };

  /** Nobody hears of it who has gone meanwhile. */
  function tell(dialog: View, type: string): void {
    if (tree.everything().some(({ tag }) => tag === dialog.tag)) tree.send(dialog, type);
  }

  async function come(entry: Opened): Promise<void> {
    const { dialog } = entry;
    if (platform === 'ios' && dialog.props.animationType !== 'none') await pause(FADE);
    entry.isComing = false;
    tell(dialog, 'topShow');
  }

  async function leave(entry: Opened): Promise<void> {
    const { dialog } = entry;
    if (entry.isComing) {
      onProblem(`A dialog that is taken away while it comes stays for ever: "${readAll(dialog)}"`);
    }
    entry.isLeaving = true;
    await pause(tree.current(dialog).props.animationType === 'none' ? 30 : FADE);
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
    const entry = { dialog, host, isComing: true, isLeaving: false };
    opened.set(dialog.tag, entry);
    void come(entry);
  }

  function update(): void {
    const there = [...tree.roots.values()].flat().flatMap((root) => find(root, root.tag));
    const wanted = there.filter(({ dialog }) => dialog.props.visible !== false);
    const tags = new Set(wanted.map(({ dialog }) => dialog.tag));
    for (const entry of opened.values()) {
      if (!tags.has(entry.dialog.tag) && !entry.isLeaving) {
        if (platform === 'ios') void leave(entry);
        else opened.delete(entry.dialog.tag);
      }
    }
    for (const tag of refused) if (!tags.has(tag)) refused.delete(tag);
    for (const { dialog, host } of wanted) {
      const isUp = opened.get(dialog.tag)?.isLeaving === false;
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
    isAnyLeaving: (): boolean => [...opened.values()].some(({ isLeaving }) => isLeaving),
  };
}

export type Dialogs = ReturnType<typeof createDialogs>;
