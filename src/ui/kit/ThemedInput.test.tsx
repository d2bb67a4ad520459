import { fireEvent, render, screen } from '@testing-library/react-native';
import { ThemedInput } from './ThemedInput';

let mockParams: Record<string, string | undefined> = {};
const mockRouter = { push: jest.fn(), setParams: jest.fn() };
jest.mock('expo-router', () => ({
  useLocalSearchParams: () => mockParams,
  useRouter: () => mockRouter,
}));

beforeEach(() => {
  mockParams = {};
  jest.clearAllMocks();
});

test.each([
  ['12', '12'],
  ['', '0'],
  ['1.5', undefined],
  ['1a', undefined],
])('a numeric field that is given "%s" passes on %s', (typed, passed) => {
  const onChangeText = jest.fn();
  render(<ThemedInput testID="field" keyboardType="numeric" onChangeText={onChangeText} />);
  fireEvent.changeText(screen.getByTestId('field'), typed);
  expect(onChangeText.mock.calls).toEqual(passed === undefined ? [] : [[passed]]);
});

test('a text from the editor reaches the field that it was opened for, once', () => {
  mockParams = { inputId: 'intro', value: 'written there' };
  const intro = jest.fn();
  const greeting = jest.fn();
  // The screen is drawn again, with new handlers, before the parameter is gone.
  const form = () => (
    <>
      <ThemedInput fullscreenEditId="intro" onChangeText={(text) => intro(text)} />
      <ThemedInput fullscreenEditId="greeting" onChangeText={(text) => greeting(text)} />
    </>
  );
  const { rerender } = render(form());
  rerender(form());
  expect(intro.mock.calls).toEqual([['written there']]);
  expect(greeting).not.toHaveBeenCalled();
  expect(mockRouter.setParams.mock.calls).toEqual([[{ value: undefined }]]);
});

test.each([
  ['the given placeholder', 'intro', 'for the editor', 'for the editor'],
  ['none, so that the guide shows', 'intro', undefined, undefined],
  ["the field's own where there is no guide", 'summary', undefined, 'own'],
] as const)('the editor gets %s', (_, editId, fullscreenPlaceholder, placeholder) => {
  render(
    <ThemedInput
      fullscreenEditId={editId}
      fullscreenPlaceholder={fullscreenPlaceholder}
      placeholder="own"
      value="text"
    />,
  );
  fireEvent.press(screen.getByRole('button'));
  expect(mockRouter.push).toHaveBeenCalledWith({
    pathname: '/chat/fullscreenInput',
    params: { inputId: editId, value: 'text', placeholder },
  });
});
