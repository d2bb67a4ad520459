import { act, render, screen } from '@testing-library/react-native';
import { NavigationContext } from 'expo-router/build/react-navigation/core/NavigationContext';
import type { ReactNode } from 'react';
import { Modal, Text, type ModalProps } from 'react-native';
import { PlatformModal } from './PlatformModal.ios';
import type { PlatformModalProps } from './platformModalProps';

/**
 * Mocks the native modal. The mock fires no events, so the tests call `onShow` and `onDismiss`
 * themselves.
 */
jest.mock('react-native/Libraries/Modal/Modal', () => ({
  __esModule: true,
  default: ({ children }: ModalProps) => children,
}));

const TestModal = ({ name, ...modal }: PlatformModalProps & { name: string }) => (
  <PlatformModal animationType="fade" testID={name} {...modal}>
    <Text>{name}</Text>
    {modal.children}
  </PlatformModal>
);

const getNativeModal = (name: string): ModalProps =>
  screen.UNSAFE_getAllByType(Modal).find(({ props }) => props.testID === name)!.props;
const sendEvent = (name: string, type: 'onShow' | 'onDismiss') =>
  act(() => getNativeModal(name)[type]?.({} as never));
const wait = (ms: number) => act(() => jest.advanceTimersByTime(ms));

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  jest.runAllTimers();
  jest.useRealTimers();
});

test('the native modal opens without an animation, and fades out only after it has appeared', () => {
  const { rerender } = render(<TestModal name="menu" />);
  expect(getNativeModal('menu')).toMatchObject({ visible: true, animationType: 'none' });
  sendEvent('menu', 'onShow');
  expect(getNativeModal('menu')).toMatchObject({ visible: true, animationType: 'fade' });

  rerender(<TestModal name="menu" visible={false} />);
  expect(getNativeModal('menu')).toMatchObject({ visible: false, animationType: 'fade' });
  // Open the modal again before its closing animation has ended.
  rerender(<TestModal name="menu" />);
  expect(getNativeModal('menu').visible).toBe(false);
  sendEvent('menu', 'onDismiss');
  expect(getNativeModal('menu')).toMatchObject({ visible: true, animationType: 'none' });
});

test('a modal that the system refuses to show is tried again', () => {
  render(<TestModal name="menu" />);
  wait(2000);
  // `ModalQueue` retries if iOS does not report that the modal has appeared: it hides the modal,
  // and then shows it again.
  expect(getNativeModal('menu')).toMatchObject({ visible: false, animationType: 'none' });
  sendEvent('menu', 'onDismiss');
  wait(100);
  expect(getNativeModal('menu').visible).toBe(true);
});

/** Creates a page that the test can cover with another page. */
function createPage(isFocused: boolean) {
  const listeners: Partial<Record<string, () => void>> = {};
  const navigation = {
    isFocused: () => isFocused,
    addListener: (type: string, listener: () => void) => {
      listeners[type] = listener;
      return () => undefined;
    },
  };
  const sendPageEvent = (type: 'focus' | 'blur') => {
    isFocused = type === 'focus';
    act(() => listeners[type]?.());
  };
  const Page = ({ children }: { children: ReactNode }) => (
    <NavigationContext.Provider value={navigation as never}>{children}</NavigationContext.Provider>
  );
  return { Page, cover: () => sendPageEvent('blur'), uncover: () => sendPageEvent('focus') };
}

test('a modal of a covered page opens when the page has focus, and blocks no other modal', () => {
  const { Page, cover, uncover } = createPage(false);
  const renderPages = (hasMenu: boolean) => (
    <>
      <Page>
        <TestModal name="below" />
      </Page>
      <TestModal name="menu" visible={hasMenu} />
    </>
  );
  const { rerender } = render(renderPages(true));
  expect([getNativeModal('below').visible, getNativeModal('menu').visible]).toEqual([false, true]);
  sendEvent('menu', 'onShow');
  // `uncover` adds the page's modal to the queue, behind the open menu. `cover` must remove the
  // modal from the queue again, because iOS cannot show the modal of a covered page.
  uncover();
  cover();
  rerender(renderPages(false));
  sendEvent('menu', 'onDismiss');
  expect(getNativeModal('below').visible).toBe(false);
  uncover();
  expect(getNativeModal('below').visible).toBe(true);
});

test('an open modal stays when its page is covered, and other modals can open within it', () => {
  const { Page, cover } = createPage(true);
  const renderModals = (hasQuestion: boolean) => (
    <Page>
      <TestModal name="card">
        <TestModal name="question" visible={hasQuestion} />
      </TestModal>
    </Page>
  );
  const { rerender } = render(renderModals(false));
  sendEvent('card', 'onShow');
  cover();
  rerender(renderModals(true));
  expect([getNativeModal('card').visible, getNativeModal('question').visible]).toEqual([
    true,
    true,
  ]);
});

test('a modal within another one closes first, without an animation', () => {
  const renderModals = (visible: boolean) => (
    <TestModal name="card" visible={visible}>
      <TestModal name="image" />
    </TestModal>
  );
  const { rerender } = render(renderModals(true));
  sendEvent('card', 'onShow');
  sendEvent('image', 'onShow');
  expect(getNativeModal('image')).toMatchObject({ visible: true, animationType: 'none' });
  rerender(renderModals(false));
  expect(screen.UNSAFE_getAllByType(Modal)).toHaveLength(1);
});
