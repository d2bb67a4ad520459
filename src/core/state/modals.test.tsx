import { act, renderHook } from '@testing-library/react-native';
import type { MomentItem } from '@/model';
import { ModalIds, sharedModals } from './modals';
import { useModal } from './useModal';

test('opening and closing a modal changes no other modal', () => {
  const { result } = renderHook(() => useModal(ModalIds.momentsComment));
  const moment = { id: 'm' } as MomentItem;
  const openState = { visible: true, props: { moment, replyTo: 'c' } };
  act(() => sharedModals.show(ModalIds.momentsComment, { moment, replyTo: 'c' }));
  act(() => sharedModals.show(ModalIds.commentOptions, { moment, commentId: 'c' }));
  expect(result.current).toMatchObject(openState);
  act(() => sharedModals.dismiss(ModalIds.commentOptions));
  expect(result.current).toMatchObject(openState);

  act(() => sharedModals.show(ModalIds.stickersModal, {}));
  act(() => result.current.dismiss());
  expect(result.current).toMatchObject({ visible: false, props: undefined });
  expect(sharedModals.isShowing(ModalIds.stickersModal)).toBe(true);
  act(() => sharedModals.dismissAll());
  expect(sharedModals.isShowing(ModalIds.stickersModal)).toBe(false);
});

test('the hook opens and closes its own modal, or the modal whose id it gets', () => {
  const moment = { id: 'm' } as MomentItem;
  const { result: own } = renderHook(() => useModal(ModalIds.momentOptions));
  const { result: withoutId } = renderHook(() => useModal());
  act(() => own.current.show(undefined, { moment }));
  expect(own.current).toMatchObject({ visible: true, props: { moment } });
  expect(withoutId.current.isShowing(ModalIds.momentOptions)).toBe(true);
  act(() => withoutId.current.dismiss(ModalIds.momentOptions));
  expect(own.current.isShowing()).toBe(false);
  expect(() => withoutId.current.dismiss()).toThrow('dismiss no modal id');
});
