import { atomStore, ModalIds, tempSelectedFriendsAtom, useModal } from '@/core/state';
import type { MomentItem } from '@/model';
import { changeMomentVisibility } from './momentActions';
import { VisibilityOptionsModal } from './VisibilityOptionsModal';

/**
 * Returns a function that opens the sheet in which the user chooses who can see a post. No button
 * calls it yet.
 */
export function useOpenVisibilitySheet(): (moment: MomentItem) => void {
  const { show, dismiss } = useModal();
  return (moment) => {
    // Pass the selected friends to the screen on which the user can change them.
    atomStore.set(tempSelectedFriendsAtom, moment.selectedFriends ?? []);
    // Close the menu before the sheet opens. Otherwise, closing the menu would also clear the
    // sheet's props.
    dismiss(ModalIds.momentOptions);
    show(ModalIds.visibilityOptions, { moment });
  };
}

export function VisibilitySheet() {
  const { visible, dismiss, props: { moment } = {} } = useModal(ModalIds.visibilityOptions);
  const close = () => {
    atomStore.set(tempSelectedFriendsAtom, []);
    dismiss();
  };
  return (
    <VisibilityOptionsModal
      show={visible}
      onClose={close}
      onConfirm={(visibility) => {
        if (moment) changeMomentVisibility(moment, visibility);
        close();
      }}
      currentVisibility={moment?.visibility ?? 'public'}
    />
  );
}
