import { RESET } from 'jotai/utils';
import * as atoms from './atoms';
import { communityDraftsAtom, communityJobsAtom, communitySettingsAtom } from './community';
import { setBindCidReadyEmitted } from './contacts';
import { immersiveRoleplayEnabledMapAtom } from './immersiveRoleplay';
import { store } from './persistedAtom';

/** Forgets what belongs to the account that signs out; what belongs to the device stays. */
export function resetAll(): void {
  store.set(atoms.favoriteVoiceTextVisibilityAtom, RESET);
  store.set(atoms.configAtom, RESET);
  store.set(atoms.contactsAtom, RESET);
  store.set(atoms.momentsAtom, RESET);
  store.set(atoms.momentsLastSeenAtom, RESET);
  store.set(atoms.momentsInteractionLastSeenAtom, RESET);
  store.set(atoms.momentsNotificationsAtom, RESET);
  store.set(atoms.momentDraftAtom, RESET);
  store.set(communityDraftsAtom, RESET);
  store.set(communitySettingsAtom, RESET);
  store.set(atoms.smsSentTimestampAtom, RESET);
  store.set(atoms.inputModeAtom, RESET);
  store.set(atoms.copilotHasShownAtom, RESET);
  store.set(atoms.isSignupAtom, RESET);
  store.set(atoms.loginTypeAtom, RESET);
  store.set(atoms.fixedRedPacketTriggerAtom, RESET);
  store.set(immersiveRoleplayEnabledMapAtom, RESET);

  store.set(atoms.unreadAtom, []);
  store.set(atoms.unreadDividerCountAtom, {});
  store.set(atoms.tempSelectedFriendsAtom, []);
  store.set(atoms.editModalAtom, { visible: false, content: '', msgId: '' });
  store.set(atoms.chargePopupAtom, false);
  store.set(communityJobsAtom, []);
  store.set(atoms.favoritesAtom, []);
  store.set(atoms.showVoiceTextAtom, []);
  store.set(atoms.currentPlayingCustomVoiceAtom, null);
  store.set(atoms.lastTapTimestampAtom, {});

  setBindCidReadyEmitted(false);
}
