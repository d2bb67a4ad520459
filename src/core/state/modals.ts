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

/** What a modal is about. */
export interface ModalProps {
  moment?: MomentItem;
  /** The comment that is being answered. */
  replyTo?: string;
  /** The comment that was chosen. */
  commentId?: string;
}

interface Modals {
  showIds: readonly ModalIds[];
  /** All modals share what was given for the one that was shown last. */
  props?: ModalProps;
}

/** Which modals are shown, on whatever screen draws them. */
export const modalAtoms = accountAtom<Modals>({ showIds: [] });

/** The shared modals. Calls that name none mean the hook's own. */
export function useModal(ownId?: ModalIds) {
  const [{ showIds, props }, setModals] = useAtom(modalAtoms);

  const actions = useMemo(
    () => ({
      show(id = ownId, shownProps?: ModalProps) {
        if (!id) throw new Error('show no modal id');
        setModals((modals) => ({
          showIds: modals.showIds.includes(id) ? modals.showIds : [...modals.showIds, id],
          props: shownProps,
        }));
      },
      /** Dismissing a modal that is not shown leaves the props of the others alone. */
      dismiss(id = ownId) {
        if (!id) throw new Error('dismiss no modal id');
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
    if (!id) throw new Error('is showing no modal id');
    return showIds.includes(id);
  };

  return { ...actions, isShowing, visible: !!ownId && showIds.includes(ownId), props };
}
