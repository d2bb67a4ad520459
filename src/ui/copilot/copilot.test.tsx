/*
 * Tests when the tutorial for `editContact` appears, by rendering the provider with a component
 * that calls `useCopilotStart` and moving fake time forward. The route, the atoms and the
 * attribution client are shared by the tests. `beforeEach` therefore puts them into a state in
 * which the tutorial would show, and most tests change one condition from there.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { atomStore, attPromptShownAtom, copilotHasShownAtom, isSignupAtom } from '@/core/state';
import { adAttributionClient } from '@/platform/attribution';
import { CopilotProvider, useCopilot, useCopilotStart } from '.';
import { tutorialControlMeasurersAtom } from './copilotControls';

/**
 * Jest moves `jest.mock` above the imports and lets its factory use outer variables only if their
 * names start with `mock`. The route is read in each render, so a test assigns it and then renders
 * again.
 */
let mockPath = '/chat';
jest.mock('expo-router', () => ({
  usePathname: () => mockPath,
  useNavigation: () => ({ isFocused: () => true }),
}));
jest.useFakeTimers();

function Start() {
  useCopilotStart();
  return null;
}

/**
 * A function, because React skips a child whose element is the same object as before. A shared
 * element would keep `Start` from reading the new route.
 */
const app = () => (
  <CopilotProvider>
    <Start />
  </CopilotProvider>
);
const wait = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const findHint = () => screen.queryByText('在这里调整角色设定~');

beforeEach(() => {
  Object.assign(adAttributionClient, { needsPermission: true });
  mockPath = '/chat';
  atomStore.set(copilotHasShownAtom, {});
  atomStore.set(isSignupAtom, true);
  atomStore.set(attPromptShownAtom, true);
  const place = { x: 334, y: 50, width: 44, height: 44, borderRadius: 40 };
  atomStore.set(tutorialControlMeasurersAtom, {
    // Reports the position at once, so the hint is there as soon as the start delay ends.
    editContact: (found) => found({ ...place, type: 'editContact', component: <Text>more</Text> }),
  });
});

test('a new user sees the copilot once', () => {
  const { unmount } = render(app());
  expect(findHint()).toBeNull();
  wait(200);
  expect(findHint()).toBeTruthy();
  fireEvent.press(screen.getByRole('button', { name: '关闭' }));
  expect(findHint()).toBeNull();

  // A new mount loses the provider's state, so only `copilotHasShownAtom` can keep the hint away
  // now.
  unmount();
  render(app());
  wait(1000);
  expect(findHint()).toBeNull();
});

test('the copilot does not appear if the user leaves the chat before', () => {
  const { rerender } = render(app());
  // Half of the 200 ms delay. The route change then has to cancel the running timer.
  wait(100);
  mockPath = '/';
  rerender(app());
  wait(1000);
  expect(findHint()).toBeNull();
});

test('a copilot whose control could not be measured appears on the next visit', () => {
  const measurers = atomStore.get(tutorialControlMeasurersAtom);
  // This measurer never reports a position, so nothing is highlighted and the tutorial is not
  // marked as seen.
  atomStore.set(tutorialControlMeasurersAtom, { editContact: () => undefined });
  const { rerender } = render(app());
  wait(1000);
  expect(findHint()).toBeNull();

  mockPath = '/';
  rerender(app());
  // Restored while another route is open, so that the return to the chat is what starts the delay.
  act(() => atomStore.set(tutorialControlMeasurersAtom, measurers));
  mockPath = '/chat';
  rerender(app());
  wait(200);
  expect(findHint()).toBeTruthy();
});

test.each([
  ['had an account before', isSignupAtom],
  ['has not been asked about tracking yet', attPromptShownAtom],
])('a user who %s does not see the copilot', (_, flagAtom) => {
  atomStore.set(flagAtom, false);
  render(app());
  wait(1000);
  expect(findHint()).toBeNull();
});

test('a build without tracking shows the copilot without that question', () => {
  Object.assign(adAttributionClient, { needsPermission: false });
  atomStore.set(attPromptShownAtom, false);
  render(app());
  wait(1000);
  expect(findHint()).toBeTruthy();
});

test('`useCopilot` throws outside of its provider', () => {
  // React logs errors that are thrown during rendering. The mock keeps the expected one out of the
  // test output.
  jest.spyOn(console, 'error').mockImplementation();
  const Stray = () => (useCopilot(), null);
  expect(() => render(<Stray />)).toThrow('useCopilot must be used within a CopilotProvider');
});
