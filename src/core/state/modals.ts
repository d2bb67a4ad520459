import { useMemo } from 'react';
import type { MomentItem } from '@/model';
import { atomStore, createAtomResetOnSignOut } from './accountState';
import { useAtomValue } from './useAtomValue';

export enum ModalIds {
  momentsComment = 1,
  momentOptions,
  visibilityOptions,
  commentOptions,
  stickersModal,
}

/** The props of all modals together. Each modal uses only some of them. */
export interface ModalProps {
  /** For all modals except `stickersModal`: the post that the modal is about. */
  moment?: MomentItem;
  /** For `momentsComment`: the id of the comment to which the user writes a reply. */
  replyTo?: string;
  /** For `commentOptions`: the id of the comment that the user can delete. */
  commentId?: string;
}

interface OpenModals {
  readonly openModalIds: readonly ModalIds[];
  /**
   * The props of the open modal. One field is enough, because an open modal covers the buttons that
   * open other modals.
   */
  readonly props?: ModalProps;
}

const NO_OPEN_MODALS: OpenModals = { openModalIds: [] };

/**
 * The modals that are open. Each modal is rendered by the screen that uses it, not in one central
 * place.
 */
export const modalAtoms = createAtomResetOnSignOut<OpenModals>(NO_OPEN_MODALS);

function openModal(id: ModalIds, props?: ModalProps): void {
  atomStore.set(modalAtoms, ({ openModalIds }) => ({
    openModalIds: openModalIds.includes(id) ? openModalIds : [...openModalIds, id],
    props,
  }));
}

/**
 * Closes a modal and clears the props, which all modals share. Does nothing if the modal is not
 * open, because another open modal may still need the props.
 */
function closeModal(id: ModalIds): void {
  const { openModalIds } = atomStore.get(modalAtoms);
  if (!openModalIds.includes(id)) return;
  atomStore.set(modalAtoms, { openModalIds: openModalIds.filter((openId) => openId !== id) });
}

const closeAllModals = (): void => atomStore.set(modalAtoms, NO_OPEN_MODALS);

function requireModalId(id: ModalIds | undefined): ModalIds {
  if (!id) throw new Error('This function of useModal() needs a modal id');
  return id;
}

/**
 * Opens and closes the modals that are shared by several screens. If the hook gets the id of a
 * modal, its functions use this id by default. Otherwise, each call needs an id, or it throws.
 *
 * @example
 * const { show, dismiss, visible } = useModal(ModalIds.momentsComment);
 * show();
 *
 * const { show, dismiss } = useModal();
 * show(ModalIds.momentOptions, { moment });
 */
export function useModal(ownId?: ModalIds) {
  const { openModalIds, props } = useAtomValue(modalAtoms);
  const actions = useMemo(
    () => ({
      show: (id = ownId, newProps?: ModalProps) => openModal(requireModalId(id), newProps),
      dismiss: (id = ownId) => closeModal(requireModalId(id)),
      dismissAll: closeAllModals,
    }),
    [ownId],
  );
  return {
    ...actions,
    isShowing: (id = ownId): boolean => openModalIds.includes(requireModalId(id)),
    /** Whether the hook's own modal is open. */
    visible: ownId !== undefined && openModalIds.includes(ownId),
    /** The props of the open modal. If `visible` is false, these props belong to another modal. */
    props,
  };
}
