import { atomStore, ModalIds, sharedModals, tempSelectedFriendsAtom, useModal } from '@/core/state';
import type { MomentItem } from '@/model';
import { changeMomentVisibility } from './momentActions';
import { VisibilityOptionsModal } from './VisibilityOptionsModal';

/** Opens the sheet in which the user chooses who can see a post. No button calls this yet. */
export function openVisibilitySheet(moment: MomentItem): void {
  // Pass the selected friends to the screen on which the user can change them.
  atomStore.set(tempSelectedFriendsAtom, moment.selectedFriends ?? []);
  sharedModals.dismiss(ModalIds.momentOptions);
  sharedModals.show(ModalIds.visibilityOptions, { moment });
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
