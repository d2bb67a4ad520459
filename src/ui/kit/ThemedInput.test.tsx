import { fireEvent, render, screen } from '@testing-library/react-native';
import { getFullscreenText } from './fullscreenText';
import { ThemedInput } from './ThemedInput';

const mockRouter = { push: jest.fn() };
jest.mock('expo-router', () => ({ useRouter: () => mockRouter }));

beforeEach(() => jest.clearAllMocks());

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

test('a text goes to the editor and comes back to the newest handler of its field', () => {
  const form = (onChangeText: jest.Mock) => (
    <ThemedInput fullscreenEditId="intro" value="so far" onChangeText={onChangeText} />
  );
  const [first, newest] = [jest.fn(), jest.fn()];
  const { rerender } = render(form(first));
  fireEvent.press(screen.getByRole('button'));
  rerender(form(newest));

  expect(getFullscreenText('greeting')).toBeUndefined();
  const handed = getFullscreenText('intro');
  expect(handed?.text).toBe('so far');
  handed?.onSave('written there');
  expect(first).not.toHaveBeenCalled();
  expect(newest.mock.calls).toEqual([['written there']]);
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
    params: { inputId: editId, placeholder },
  });
});
