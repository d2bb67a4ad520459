import { act, renderHook } from '@testing-library/react-native';
import { logger } from '@/core/diagnostics';
import '@/core/i18n';
import { cropToJpeg, revokeBrowserImageUrl, type MetadataFreeImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useCropEditor } from './useCropEditor';

jest.mock('@/platform/images', () => ({ cropToJpeg: jest.fn(), revokeBrowserImageUrl: jest.fn() }));

const FRAME = { x: 25, y: 25, width: 50, height: 50 };
jest.spyOn(logger, 'warning').mockImplementation();
const showError = jest.spyOn(toast, 'error');

/**
 * Calls of the mocked `cropToJpeg` that have not ended yet, oldest first. `answer` resolves the
 * oldest call.
 */
const answers: { uri: string; resolve: (image: MetadataFreeImage) => void; reject: () => void }[] =
  [];
const answer = (uri: string) =>
  act(async () => answers.shift()?.resolve({ uri, width: 400, height: 400 } as MetadataFreeImage));

beforeEach(() => {
  jest.clearAllMocks();
  answers.length = 0;
  jest.mocked(cropToJpeg).mockImplementation(
    (uri) =>
      new Promise((resolve, reject) => {
        answers.push({ uri, resolve, reject: () => reject(new Error('unreadable')) });
      }),
  );
});

function open() {
  const onConfirm = jest.fn();
  const rendered = renderHook(
    ({ uri }: { uri: string }) =>
      useCropEditor({
        uri,
        onConfirm,
        getFrame: () => FRAME,
        coveredAtZoom1: 'frame',
        getCropOptions: (area) => ({ area, quality: 1 }),
        failureText: '图片处理失败，请重试',
        warnings: { load: 'load', crop: 'crop' },
      }),
    { initialProps: { uri: 'a' } },
  );
  act(() => rendered.result.current.canvas.setArea({ width: 100, height: 100 }));
  return { ...rendered, onConfirm };
}

test('two quick presses create one image, from the upright copy', async () => {
  const { result, onConfirm } = open();
  await answer('upright a');
  await act(async () => {
    void result.current.confirm();
    void result.current.confirm();
  });
  expect(answers.map(({ uri }) => uri)).toEqual(['upright a']);
  await answer('cropped a');
  expect(onConfirm.mock.calls).toEqual([['cropped a']]);
});

test('results for a former image or a closed editor are ignored and released', async () => {
  const { result, rerender, unmount, onConfirm } = open();
  rerender({ uri: 'b' });
  await answer('upright a');
  expect(result.current.canvas.image).toBeUndefined();
  await answer('upright b');
  expect(result.current.canvas.image?.uri).toBe('upright b');

  await act(async () => void result.current.confirm());
  unmount();
  await answer('cropped b');
  expect(onConfirm).not.toHaveBeenCalled();
  expect(jest.mocked(revokeBrowserImageUrl).mock.calls.flat()).toEqual([
    'upright a',
    'upright b',
    'cropped b',
  ]);
});

test('an unreadable image shows an error, and a failed crop can be tried again', async () => {
  const { result, rerender, onConfirm } = open();
  await act(async () => answers.shift()?.reject());
  expect(showError).toHaveBeenCalledTimes(1);
  expect(result.current.canConfirm).toBe(false);

  rerender({ uri: 'b' });
  await answer('upright b');
  await act(async () => void result.current.confirm());
  await act(async () => answers.shift()?.reject());
  expect(showError).toHaveBeenCalledTimes(2);
  await act(async () => void result.current.confirm());
  await answer('cropped b');
  expect(onConfirm.mock.calls).toEqual([['cropped b']]);
});
