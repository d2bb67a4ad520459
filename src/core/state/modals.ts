import type { MomentItem } from '@/model';
import { atomStore, createAtomResetOnSignOut } from './accountState';
import { useAtomValue } from './useAtomValue';

/**
 * The modals that several screens share. Each modal is rendered by the screen that uses it, not in
 * one central place.
 */
export enum ModalIds {
  momentsComment = 1,
  momentOptions,
  visibilityOptions,
  commentOptions,
  stickersModal,
}

interface ModalPropsById {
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

const setModalProps = (id: ModalIds, props?: ModalPropsById[ModalIds]): void =>
  atomStore.set(modalAtoms, (openModals) => ({ ...openModals, [id]: props }));

export const sharedModals = {
  isShowing: (id: ModalIds): boolean => atomStore.get(modalAtoms)[id] !== undefined,
  show: <Id extends ModalIds>(id: Id, props: ModalPropsById[Id]): void => setModalProps(id, props),
  dismiss: (id: ModalIds): void => setModalProps(id),
  dismissAll: (): void => atomStore.set(modalAtoms, {}),
};

function requireModalId<Id extends ModalIds>(id: Id | undefined, action: string): Id {
  if (id === undefined) throw new Error(`${action} no modal id`);
  return id;
}

/**
 * Returns the state of the modal `ownId`, for the component that renders this modal. The returned
 * functions `show`, `dismiss` and `isShowing` use `ownId` if they are called without an id. If
 * `ownId` is missing as well, these functions throw.
 */
export function useModal<OwnId extends ModalIds>(ownId?: OwnId) {
  const openModals = useAtomValue(modalAtoms);
  const props = ownId === undefined ? undefined : openModals[ownId];
  return {
    /** Whether the modal `ownId` is open. */
    visible: props !== undefined,
    /** The props of the modal `ownId`. Undefined while this modal is closed. */
    props,
    show: <Id extends ModalIds = OwnId>(id: Id | undefined, newProps: ModalPropsById[Id]): void =>
      setModalProps(requireModalId(id ?? ownId, 'show'), newProps),
    dismiss: (id: ModalIds | undefined = ownId): void =>
      setModalProps(requireModalId(id, 'dismiss')),
    isShowing: (id: ModalIds | undefined = ownId): boolean =>
      openModals[requireModalId(id, 'is showing')] !== undefined,
    dismissAll: sharedModals.dismissAll,
  };
}
