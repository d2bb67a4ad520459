import { pause } from './node';
import {
  containsView,
  isModalView,
  isWindowView,
  joinTextsInView,
  type SimulatedView,
} from './SimulatedView';
import type { ViewTree } from './ViewTree';

/** Duration of the closing animation of a modal, in milliseconds. */
const CLOSING_DURATION_MS = 350;
/** Time from opening a modal on Android until its window receives focus, in milliseconds. */
const FOCUS_DELAY_MS = 150;

interface OpenModal {
  modal: SimulatedView;
  /**
   * Tag of the window that presents the modal. On an iPhone, a window presents one modal at a time.
   */
  host: number;
  hasFocus: boolean;
  isLeaving: boolean;
}

interface FoundModal {
  modal: SimulatedView;
  host: number;
  isCovered: boolean;
}

/**
 * Simulates the system's modals. An iPhone shows one modal at a time: a modal that is opened while
 * another modal is open or closing never appears. Android shows all modals.
 */
export function simulateModals(
  tree: ViewTree,
  platform: 'android' | 'ios',
  onProblem: (problem: string) => void,
) {
  const openModals = new Map<number, OpenModal>();
  const ignoredTags = new Set<number>();

  /**
   * Finds all modals in a view. `isCovered` means that the modal belongs to a screen that another
   * screen covers. iPhones do not open such a modal.
   */
  const find = (view: SimulatedView, host: number, isCovered = false): FoundModal[] => {
    const inner = isWindowView(view) ? view.tag : host;
    const own = isModalView(view) ? [{ modal: view, host, isCovered }] : [];
    const shown = tree.shown(view);
    const inside = view.children.flatMap((child) =>
      find(child, inner, isCovered || !(isWindowView(child) || shown.includes(child))),
    );
    return [...own, ...inside];
  };

  /** Sends an event to a modal, unless the modal has been unmounted meanwhile. */
  function sendEvent(modal: SimulatedView, type: string): void {
    if (tree.getAllViews().some(({ tag }) => tag === modal.tag)) tree.sendEvent(modal, type);
  }

  const closesImmediately = ({ modal }: OpenModal): boolean =>
    tree.current(modal).props.animationType === 'none';

  async function show(entry: OpenModal): Promise<void> {
    const { modal } = entry;
    if (platform === 'ios' && !closesImmediately(entry)) {
      onProblem(
        `The system animates this modal. If the app removed it during the animation, it would stay open forever. Let the app animate it instead: "${joinTextsInView(modal)}"`,
      );
    }
    sendEvent(modal, 'topShow');
    if (platform === 'android') await pause(FOCUS_DELAY_MS);
    entry.hasFocus = true;
  }

  async function close(entry: OpenModal): Promise<void> {
    const { modal } = entry;
    const isBelowAnother = [...openModals.values()].some(
      (other) => other.host === modal.tag && !(other.isLeaving && closesImmediately(other)),
    );
    if (isBelowAnother) {
      onProblem(
        `This modal is removed while another one is open above it, so it stays open forever: "${joinTextsInView(modal)}"`,
      );
    }
    entry.isLeaving = true;
    await pause(closesImmediately(entry) ? 30 : CLOSING_DURATION_MS);
    openModals.delete(modal.tag);
    sendEvent(modal, 'topDismiss');
  }

  function open(modal: SimulatedView, host: number): void {
    const other = [...openModals.values()].find((entry) => entry.host === host);
    if (platform === 'ios' && other) {
      ignoredTags.add(modal.tag);
      const state = other.isLeaving ? 'is still closing' : 'is open';
      onProblem(
        `The modal "${joinTextsInView(modal)}" never appears, because another one ${state}: "${joinTextsInView(other.modal)}"`,
      );
      return;
    }
    const entry = { modal, host, hasFocus: false, isLeaving: false };
    openModals.set(modal.tag, entry);
    void show(entry);
  }

  function update(): void {
    const found = [...tree.roots.values()].flat().flatMap((root) => find(root, root.tag));
    const visible = found.filter(({ modal }) => modal.props.visible !== false);
    const tags = new Set(visible.map(({ modal }) => modal.tag));
    // Go through the modals in reverse order, to close inner modals before outer modals.
    for (const entry of [...openModals.values()].reverse()) {
      if (!tags.has(entry.modal.tag) && !entry.isLeaving) {
        if (platform === 'ios') void close(entry);
        else openModals.delete(entry.modal.tag);
      }
    }
    for (const tag of ignoredTags) if (!tags.has(tag)) ignoredTags.delete(tag);
    for (const { modal, host, isCovered } of visible) {
      const isUp = openModals.get(modal.tag)?.isLeaving === false;
      if (platform === 'ios' && isCovered && !isUp) continue;
      if (!isUp && !ignoredTags.has(modal.tag)) open(modal, host);
    }
  }

  const isOpen = ({ tag }: SimulatedView): boolean => openModals.get(tag)?.isLeaving === false;
  return {
    update,
    isOpen,
    /** Whether a modal that is open or closing covers this view. */
    isCoveredByModal: (view: SimulatedView): boolean =>
      [...openModals.values()].some(({ modal }) => !containsView(tree.current(modal), view)),
    /**
     * Whether the view's window has the focus. On Android, a modal's window gets the focus shortly
     * after it opens, and the keyboard cannot open before that.
     */
    isInFront: (view: SimulatedView): boolean =>
      ![...openModals.values()].some(
        ({ modal, hasFocus }) => !hasFocus && containsView(tree.current(modal), view),
      ),
    isAnyClosing: (): boolean => [...openModals.values()].some(({ isLeaving }) => isLeaving),
  };
}

export type SimulatedModals = ReturnType<typeof simulateModals>;
