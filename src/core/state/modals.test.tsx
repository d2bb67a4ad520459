import { act, renderHook } from '@testing-library/react-native';
import type { MomentItem } from '@/model';
import { ModalIds, useModal } from './modals';

test('dismissing a hidden modal keeps the props of a visible one', () => {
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

test('calls without a modal id throw if the hook has none', () => {
  const { show, dismiss, isShowing } = renderHook(() => useModal()).result.current;
  expect(() => show()).toThrow('needs a modal id');
  expect(() => dismiss()).toThrow('needs a modal id');
  expect(() => isShowing()).toThrow('needs a modal id');
});
