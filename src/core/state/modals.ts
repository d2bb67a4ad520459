import type { MomentItem } from '@/model';
import { atomStore, createAtomResetOnSignOut } from './accountState';

/**
 * The modals that several screens share. Only the focused screen may render them. Screens below it
 * stay mounted, and would otherwise open the same modal again.
 */
export enum ModalIds {
  momentsComment = 1,
  momentOptions,
  visibilityOptions,
  commentOptions,
  stickersModal,
}

export interface ModalPropsById {
  /** `replyTo` is the id of the comment to which the user writes a reply. */
  [ModalIds.momentsComment]: { moment: MomentItem; replyTo?: string };
  [ModalIds.momentOptions]: { moment: MomentItem };
  [ModalIds.visibilityOptions]: { moment: MomentItem };
  /** `commentId` is the id of the comment that the user can delete. */
  [ModalIds.commentOptions]: { moment: MomentItem; commentId: string };
  [ModalIds.stickersModal]: Record<string, never>;
}

/** The props of the open modals. A closed modal has no props. */
type OpenModals = { readonly [Id in ModalIds]?: ModalPropsById[Id] };

export const modalAtoms = createAtomResetOnSignOut<OpenModals>({});

/** Opens and closes the shared modals. Components get the props of a modal from `useModal`. */
export const sharedModals = {
  isShowing: (id: ModalIds): boolean => atomStore.get(modalAtoms)[id] !== undefined,
  show: <Id extends ModalIds>(id: Id, props: ModalPropsById[Id]): void =>
    atomStore.set(modalAtoms, (openModals) => ({ ...openModals, [id]: props })),
  dismiss: (id: ModalIds): void =>
    atomStore.set(modalAtoms, (openModals) => ({ ...openModals, [id]: undefined })),
  dismissAll: (): void => atomStore.set(modalAtoms, {}),
};
