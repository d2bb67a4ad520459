import { fireEvent, render, screen } from '@testing-library/react-native';
import { getFullscreenEditorText } from './fullscreenEditorText';
import { ThemedInput } from './ThemedInput';

const mockRouter = { push: jest.fn() };
jest.mock('expo-router', () => ({ useRouter: () => mockRouter }));

const mockTyping = {
  supportsMaxLength: false,
  isWordUnfinished: () => false,
  finishWord: jest.fn(),
};
jest.mock('@/platform/text-composition', () => ({
  get imeCompositionHandler() {
    return mockTyping;
  },
}));

beforeEach(() => {
  jest.clearAllMocks();
  mockTyping.supportsMaxLength = false;
  mockTyping.finishWord.mockImplementation((callback: () => void) => callback());
});

test.each([
  ['12', '12'],
  ['', '0'],
  ['1.5', undefined],
  ['1a', undefined],
])('a numeric field with the text "%s" reports %s', (typed, reported) => {
  const onChangeText = jest.fn();
  render(<ThemedInput testID="field" keyboardType="numeric" onChangeText={onChangeText} />);
  fireEvent.changeText(screen.getByTestId('field'), typed);
  expect(onChangeText.mock.calls).toEqual(reported === undefined ? [] : [[reported]]);
});

test("the full-screen editor gets the text, and saves to the field's latest callback", () => {
  const form = (onChangeText: jest.Mock) => (
    <ThemedInput fullscreenEditId="intro" value="so far" onChangeText={onChangeText} />
  );
  const [first, newest] = [jest.fn(), jest.fn()];
  const { rerender } = render(form(first));
  fireEvent.press(screen.getByRole('button'));
  rerender(form(newest));

  expect(getFullscreenEditorText('greeting')).toBeUndefined();
  const passedText = getFullscreenEditorText('intro');
  expect(passedText?.text).toBe('so far');
  passedText?.onSave('written there');
  expect(first).not.toHaveBeenCalled();
  expect(newest.mock.calls).toEqual([['written there']]);
});

test.each([
  ['the given placeholder', 'intro', 'for the editor', 'for the editor'],
  ['no placeholder, so that its guide appears', 'intro', undefined, undefined],
  ["the field's placeholder if there is no guide", 'summary', undefined, 'own'],
] as const)('the full-screen editor gets %s', (_, editId, fullscreenPlaceholder, placeholder) => {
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

/**
 * Renders a field for at most 6 characters. Each of the returned functions simulates an action of
 * the user, and returns the resulting text of the form and of the field.
 */
function renderLimited({ refusesLonger = false, start = '我是' } = {}) {
  let text = start;
  const form = () => (
    <ThemedInput
      testID="field"
      maxLength={6}
      refusesTooLongEdits={refusesLonger}
      value={text}
      onChangeText={(next) => {
        text = next;
      }}
    />
  );
  const { rerender } = render(form());
  const field = () => screen.getByTestId('field');
  const update = (change: () => void) => {
    change();
    rerender(form());
    return { form: text, field: field().props.value };
  };
  const write = (next: string) => update(() => fireEvent.changeText(field(), next));
  return {
    write,
    /** Types letters that the input method is still composing, such as "wo" for 我. */
    begin(next: string) {
      mockTyping.isWordUnfinished = () => true;
      const both = write(next);
      mockTyping.isWordUnfinished = () => false;
      return both;
    },
    leave: () => update(() => fireEvent(field(), 'blur')),
  };
}

test('a text that is too long is cut only after the word is complete, and the form never receives it', () => {
  const { write, begin, leave } = renderLimited();
  expect(begin('我是yizhixiao')).toEqual({ form: '我是yizh', field: '我是yizhixiao' });
  expect(write('我是一只小')).toEqual({ form: '我是一只小', field: '我是一只小' });
  expect(write('我是一只小小鸟')).toEqual({ form: '我是一只小小', field: '我是一只小小' });
  expect(write('我们是一只小小')).toEqual({ form: '我是一只小小', field: '我是一只小小' });
  write('我是');
  begin('我是yizhixiao');
  expect(leave()).toEqual({ form: '我是yizh', field: '我是yizh' });
});

test('a text that is too long is cut immediately if no word is being composed', () => {
  const { write } = renderLimited({ start: '' });
  expect(write('Maximilian')).toEqual({ form: 'Maximi', field: 'Maximi' });
});

test('with `refusesTooLongEdits`, a word that is too long is refused as a whole', () => {
  const { write, begin } = renderLimited({ refusesLonger: true });
  expect(begin('我是yizhixiao')).toEqual({ form: '我是', field: '我是yizhixiao' });
  expect(write('我是一只小小鸟')).toEqual({ form: '我是', field: '我是' });
  expect(write('Mustermann')).toEqual({ form: '我是', field: '我是' });
});

test.each([
  ['the maximum length', 'Ann', false, 6],
  ['one character more, if too long edits are refused', 'Ann', true, 7],
  ['the maximum length, once it is full', 'Annett', true, 6],
  ['its current length, if that is already too long', 'Annette M.', false, 10],
])('the native limit of a field is %s', (_, start, refusesLonger, nativeMaxLength) => {
  mockTyping.supportsMaxLength = true;
  renderLimited({ start, refusesLonger });
  expect(screen.getByTestId('field').props.maxLength).toBe(nativeMaxLength);
});
