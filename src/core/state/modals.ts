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

export interface ModalProps {
  moment?: MomentItem;
  /** The id of the comment that the user replies to. */
  replyTo?: string;
  commentId?: string;
}

interface OpenModals {
  readonly openModalIds: readonly ModalIds[];
  /**
   * The props of the open modal. All modals can share this field, because an open modal covers the
   * buttons that would open another one.
   */
  readonly props?: ModalProps;
}

const NO_OPEN_MODALS: OpenModals = { openModalIds: [] };

/** The open modals. Each modal is rendered by the screen that uses it. */
export const modalAtoms = createAtomResetOnSignOut<OpenModals>(NO_OPEN_MODALS);

function openModal(id: ModalIds, props?: ModalProps): void {
  atomStore.set(modalAtoms, ({ openModalIds }) => ({
    openModalIds: openModalIds.includes(id) ? openModalIds : [...openModalIds, id],
    props,
  }));
}

/** If the modal is not open, does nothing. Otherwise, another open modal would lose its props. */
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
    /** The props of the modal that was opened last. This need not be the hook's own modal. */
    props,
  };
}
