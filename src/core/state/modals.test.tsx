import { act, renderHook } from '@testing-library/react-native';
import type { MomentItem } from '@/model';
import { ModalIds, useModal } from './modals';

test('a modal that is not shown takes nothing from the others when it is dismissed', () => {
  const { result } = renderHook(() => useModal(ModalIds.momentsComment));
  const moment = { id: 'm' } as MomentItem;
  act(() => result.current.show(undefined, { moment }));
  act(() => result.current.dismiss(ModalIds.commentOptions));
  expect(result.current).toMatchObject({ visible: true, props: { moment } });

  act(() => result.current.show(ModalIds.commentOptions, { commentId: 'c' }));
  expect(result.current).toMatchObject({ visible: true, props: { commentId: 'c' } });
  act(() => result.current.dismiss());
  expect(result.current.isShowing(ModalIds.commentOptions)).toBe(true);
  expect(result.current.props).toBeUndefined();
  act(() => result.current.dismissAll());
  expect(result.current.isShowing(ModalIds.commentOptions)).toBe(false);
});

test('without any id nobody knows which one is meant', () => {
  const { show, dismiss, isShowing } = renderHook(() => useModal()).result.current;
  expect(() => show()).toThrow('show no modal id');
  expect(() => dismiss()).toThrow('dismiss no modal id');
  expect(() => isShowing()).toThrow('is showing no modal id');
});
