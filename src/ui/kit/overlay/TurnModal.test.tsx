import { act, render, screen } from '@testing-library/react-native';
import { NavigationContext } from 'expo-router/build/react-navigation/core/NavigationContext';
import type { ReactNode } from 'react';
import { Modal, Text, type ModalProps } from 'react-native';
import { TurnModal } from './TurnModal.ios';

/** One that says nothing by itself. */
jest.mock('react-native/Libraries/Modal/Modal', () => ({
  __esModule: true,
  default: ({ children }: ModalProps) => children,
}));

const heard: string[] = [];

/** A dialog whose owner listens. */
const Dialog = ({ name, ...modal }: ModalProps & { name: string }) => (
  <TurnModal
    animationType="fade"
    testID={name}
    onShow={() => heard.push(`${name} came`)}
    onDismiss={() => heard.push(`${name} went`)}
    {...modal}
  >
    <Text>{name}</Text>
    {modal.children}
  </TurnModal>
);

/** What the system knows of a dialog. */
const modalOf = (name: string): ModalProps =>
  screen.UNSAFE_getAllByType(Modal).find(({ props }) => props.testID === name)!.props;
const say = (name: string, what: 'onShow' | 'onDismiss') =>
  act(() => modalOf(name)[what]?.({} as never));
const wait = (time: number) => act(() => jest.advanceTimersByTime(time));

beforeEach(() => {
  jest.useFakeTimers();
  heard.length = 0;
});
afterEach(() => {
  jest.runAllTimers();
  jest.useRealTimers();
});

test('the system brings a dialog in at once, and lets it fade away only when it has come', () => {
  const { rerender } = render(<Dialog name="menu" />);
  expect(modalOf('menu')).toMatchObject({ visible: true, animationType: 'none' });
  say('menu', 'onShow');
  expect(modalOf('menu')).toMatchObject({ visible: true, animationType: 'fade' });

  rerender(<Dialog name="menu" visible={false} />);
  expect(modalOf('menu')).toMatchObject({ visible: false, animationType: 'fade' });
  // Opened anew before it has gone.
  rerender(<Dialog name="menu" />);
  expect(modalOf('menu').visible).toBe(false);
  say('menu', 'onDismiss');
  expect(modalOf('menu')).toMatchObject({ visible: true, animationType: 'none' });
  expect(heard).toEqual(['menu came', 'menu went']);
});

test('nobody hears of the end of a dialog that the system has refused', () => {
  render(<Dialog name="menu" />);
  wait(2000);
  // At once: should it have come unheard, it has to be gone when it is asked for again.
  expect(modalOf('menu')).toMatchObject({ visible: false, animationType: 'none' });
  say('menu', 'onDismiss');
  wait(100);
  expect(modalOf('menu').visible).toBe(true);
  say('menu', 'onShow');
  expect(heard).toEqual(['menu came']);
});

/** A page that others cover and leave again. */
function createPage(isFocused: boolean) {
  const hears: Partial<Record<string, () => void>> = {};
  const page = {
    isFocused: () => isFocused,
    addListener: (type: string, hear: () => void) => {
      hears[type] = hear;
      return () => undefined;
    },
  };
  const turn = (type: 'focus' | 'blur') => {
    isFocused = type === 'focus';
    act(() => hears[type]?.());
  };
  const Page = ({ children }: { children: ReactNode }) => (
    <NavigationContext.Provider value={page as never}>{children}</NavigationContext.Provider>
  );
  return { Page, cover: () => turn('blur'), uncover: () => turn('focus') };
}

test('a dialog of a covered page comes with that page, and keeps no other one waiting', () => {
  const { Page, cover, uncover } = createPage(false);
  const pages = (hasMenu: boolean) => (
    <>
      <Page>
        <Dialog name="below" />
      </Page>
      <Dialog name="menu" visible={hasMenu} />
    </>
  );
  const { rerender } = render(pages(true));
  expect([modalOf('below').visible, modalOf('menu').visible]).toEqual([false, true]);
  say('menu', 'onShow');
  // It waits for the menu now, and is covered again before that has gone.
  uncover();
  cover();
  rerender(pages(false));
  say('menu', 'onDismiss');
  expect(modalOf('below').visible).toBe(false);
  uncover();
  expect(modalOf('below').visible).toBe(true);
});

test('a dialog that is up stays when its page is covered, and others still open within it', () => {
  const { Page, cover } = createPage(true);
  const open = (hasQuestion: boolean) => (
    <Page>
      <Dialog name="card">
        <Dialog name="question" visible={hasQuestion} />
      </Dialog>
    </Page>
  );
  const { rerender } = render(open(false));
  say('card', 'onShow');
  cover();
  rerender(open(true));
  expect([modalOf('card').visible, modalOf('question').visible]).toEqual([true, true]);
});

test('a dialog within another one goes first, and at once', () => {
  const open = (visible: boolean) => (
    <Dialog name="card" visible={visible}>
      <Dialog name="picture" />
    </Dialog>
  );
  const { rerender } = render(open(true));
  say('card', 'onShow');
  say('picture', 'onShow');
  expect(modalOf('picture')).toMatchObject({ visible: true, animationType: 'none' });
  rerender(open(false));
  expect(screen.UNSAFE_getAllByType(Modal)).toHaveLength(1);
});
