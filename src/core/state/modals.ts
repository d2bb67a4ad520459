import { useMemo } from 'react';
import { useAtom } from './useAtomValue';
import type { MomentItem } from '@/model';
import { accountAtom } from './accountState';

export enum ModalIds {
  momentsComment = 1,
  momentOptions,
  visibilityOptions,
  commentOptions,
  stickersModal,
}

/** The data that a modal shows or acts on. */
export interface ModalProps {
  moment?: MomentItem;
  /** The id of the comment that the user replies to. */
  replyTo?: string;
  commentId?: string;
}

interface OpenModals {
  readonly showIds: readonly ModalIds[];
  /**
   * The props of the modal that was opened last. All open modals get these props. This is
   * sufficient, because each modal covers the buttons that would open another one.
   */
  readonly props?: ModalProps;
}

const NO_MODALS: OpenModals = { showIds: [] };

/** The open modals. Each modal is rendered by the screen that uses it. */
export const modalAtoms = accountAtom<OpenModals>(NO_MODALS);

/**
 * Opens a modal, and replaces the props that all open modals share, even if `props` is undefined.
 */
const openModal = ({ showIds }: OpenModals, id: ModalIds, props?: ModalProps): OpenModals => ({
  showIds: showIds.includes(id) ? showIds : [...showIds, id],
  props,
});

/** Removes a modal and clears the props of all modals. Changes nothing if it is not open. */
const closeModal = (modals: OpenModals, id: ModalIds): OpenModals =>
  modals.showIds.includes(id)
    ? { showIds: modals.showIds.filter((openId) => openId !== id) }
    : modals;

function requireModalId(id: ModalIds | undefined): ModalIds {
  if (!id) throw new Error('This function of useModal() needs a modal id');
  return id;
}

/**
 * Opens and closes shared modals. There are two ways to use this hook:
 *
 * - A component with one modal passes its id to the hook, and calls the functions without an id.
 * - A component with several modals passes no id to the hook, but one to each function. Without an
 *   id, the functions then throw.
 *
 * @example
 * const { show, dismiss, visible } = useModal(ModalIds.stickersModal);
 * show();
 *
 * const { show, dismiss, isShowing, props } = useModal();
 * show(ModalIds.momentOptions, { moment });
 */
export function useModal(ownId?: ModalIds) {
  const [modals, setModals] = useAtom(modalAtoms);

  const actions = useMemo(
    () => ({
      /** Opens a modal. The new props replace those of all open modals. */
      show(id = ownId, props?: ModalProps) {
        const shownId = requireModalId(id);
        setModals((current) => openModal(current, shownId, props));
      },
      /** Closes a modal and clears the props of all modals. Does nothing if it is not open. */
      dismiss(id = ownId) {
        const closedId = requireModalId(id);
        setModals((current) => closeModal(current, closedId));
      },
      dismissAll: () => setModals(NO_MODALS),
    }),
    [ownId, setModals],
  );

  return {
    ...actions,
    isShowing: (id = ownId): boolean => modals.showIds.includes(requireModalId(id)),
    /** Whether the modal with the id `ownId` is open. */
    visible: !!ownId && modals.showIds.includes(ownId),
    props: modals.props,
  };
}
