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

/** Opens and closes shared modals. Functions that are called without an id use `ownId`. */
export function useModal(ownId?: ModalIds) {
  const [{ showIds, props }, setModals] = useAtom(modalAtoms);

  const actions = useMemo(
    () => ({
      show(id = ownId, shownProps?: ModalProps) {
        if (!id) throw new Error('show() needs a modal id');
        setModals((modals) => ({
          showIds: modals.showIds.includes(id) ? modals.showIds : [...modals.showIds, id],
          props: shownProps,
        }));
      },
      /** Closes a modal. If the modal is not open, the props of the open modals do not change. */
      dismiss(id = ownId) {
        if (!id) throw new Error('dismiss() needs a modal id');
        setModals((modals) =>
          modals.showIds.includes(id)
            ? { showIds: modals.showIds.filter((shown) => shown !== id) }
            : modals,
        );
      },
      dismissAll: () => setModals({ showIds: [] }),
    }),
    [ownId, setModals],
  );

  const isShowing = (id = ownId): boolean => {
    if (!id) throw new Error('isShowing() needs a modal id');
    return showIds.includes(id);
  };

  return { ...actions, isShowing, visible: !!ownId && showIds.includes(ownId), props };
}
