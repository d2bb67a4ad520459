import { ModalIds, store, tempSelectedFriendsAtom, useModal } from '@/core/state';
import type { MomentItem, MomentVisibility } from '@/model';
import { changeVisibility } from './momentActions';
import { VisibilityOptionsModal } from './VisibilityOptionsModal';

/**
 * The delay before this sheet opens. All sheets share the selected post, and the previous sheet
 * clears it when it closes. So let that sheet close first.
 */
const SHEET_CLOSE_DELAY_MS = 10;

/**
 * Provides the sheet in which the user chooses who can see a post. The screen must render the
 * returned element `visibilitySheet`.
 *
 * The user chooses friends on another screen, so the chosen friends are in
 * `tempSelectedFriendsAtom`. This hook sets that atom when the sheet opens, and clears it when the
 * sheet closes.
 */
export function useVisibilitySheet() {
  const { show, dismiss, visible, props } = useModal(ModalIds.visibilityOptions);
  const moment = props?.moment;

  const close = () => {
    store.set(tempSelectedFriendsAtom, []);
    dismiss();
  };
  const confirm = (visibility: MomentVisibility) => {
    if (moment) changeVisibility(moment, visibility);
    close();
  };
  const visibilitySheet = (
    <VisibilityOptionsModal
      show={visible}
      onClose={close}
      onConfirm={confirm}
      currentVisibility={moment?.visibility ?? 'public'}
    />
  );

  /** No screen uses this function yet. */
  const openVisibility = (target: MomentItem) => {
    store.set(tempSelectedFriendsAtom, target.selectedFriends ?? []);
    setTimeout(() => show(undefined, { moment: target }), SHEET_CLOSE_DELAY_MS);
  };
  return { visibilitySheet, openVisibility };
}
