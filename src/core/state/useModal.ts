import { modalAtoms, sharedModals, type ModalIds, type ModalPropsById } from './modals';
import { useAtomValue } from './useAtomValue';

function requireModalId<Id extends ModalIds>(id: Id | undefined, action: string): Id {
  if (id === undefined) throw new Error(`${action} no modal id`);
  return id;
}

/**
 * Returns the state of the modal `ownId`, and functions for all shared modals. If such a function
 * is called without an id, it refers to `ownId`.
 */
export function useModal<OwnId extends ModalIds>(ownId?: OwnId) {
  const openModals = useAtomValue(modalAtoms);
  const props = ownId === undefined ? undefined : openModals[ownId];
  return {
    visible: props !== undefined,
    /** Undefined while the modal is closed. */
    props,
    show: <Id extends ModalIds = OwnId>(id: Id | undefined, newProps: ModalPropsById[Id]): void =>
      // If the caller passes `undefined` as `id`, `Id` is `OwnId` by default. This is the type of
      // `ownId`, so the cast is safe.
      sharedModals.show(requireModalId(id ?? ownId, 'show') as Id, newProps),
    dismiss: (id: ModalIds | undefined = ownId): void =>
      sharedModals.dismiss(requireModalId(id, 'dismiss')),
    isShowing: (id: ModalIds | undefined = ownId): boolean =>
      openModals[requireModalId(id, 'is showing')] !== undefined,
    dismissAll: sharedModals.dismissAll,
  };
}
