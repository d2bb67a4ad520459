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
  showIds: readonly ModalIds[];
  /**
   * The props of the modal that was opened last. All open modals get these props. This is
   * sufficient, because each modal covers the buttons that would open another one.
   */
  props?: ModalProps;
}

/** The open modals. Each modal is rendered by the screen that uses it. */
export const modalAtoms = accountAtom<OpenModals>({ showIds: [] });

function requireModalId(id: ModalIds | undefined): ModalIds {
  if (!id) throw new Error('This function of useModal() needs a modal id');
  return id;
}

/**
 * Opens and closes shared modals. A component with only one modal passes its id to the hook, and
 * then calls the functions without an id. A component with several modals passes an id to each
 * function instead.
 */
export function useModal(ownId?: ModalIds) {
  const [{ showIds, props }, setModals] = useAtom(modalAtoms);

  const actions = useMemo(
    () => ({
      /** Opens a modal. The new props replace those of all open modals. */
      show(id = ownId, newProps?: ModalProps) {
        const shownId = requireModalId(id);
        setModals((modals) => ({
          showIds: modals.showIds.includes(shownId) ? modals.showIds : [...modals.showIds, shownId],
          props: newProps,
        }));
      },
      /** Closes a modal and clears the props of all modals. Does nothing if it is not open. */
      dismiss(id = ownId) {
        const closedId = requireModalId(id);
        setModals((modals) =>
          modals.showIds.includes(closedId)
            ? { showIds: modals.showIds.filter((shownId) => shownId !== closedId) }
            : modals,
        );
      },
      dismissAll: () => setModals({ showIds: [] }),
    }),
    [ownId, setModals],
  );

  return {
    ...actions,
    isShowing: (id = ownId): boolean => showIds.includes(requireModalId(id)),
    /** Whether the modal with the id `ownId` is open. */
    visible: !!ownId && showIds.includes(ownId),
    props,
  };
}
