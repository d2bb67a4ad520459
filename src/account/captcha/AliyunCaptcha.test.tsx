import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { logger } from '@/core/diagnostics';
import { AliyunCaptcha, type CaptchaHandle } from './AliyunCaptcha';
import type { CaptchaPageProps } from './captchaPageProps';

const mockShowResult = jest.fn();
let mockPage = {} as CaptchaPageProps;
jest.mock('./CaptchaPage', () => ({
  CaptchaPage: (props: CaptchaPageProps) => {
    mockPage = props;
    jest.requireActual('react').useImperativeHandle(props.ref, () => ({
      showResult: mockShowResult,
    }));
    return null;
  },
}));
jest.mock('@/ui/kit', () => ({
  ...jest.requireActual('@/ui/kit/overlay/OverlayModal'),
  Toaster: () => null,
}));
jest.mock('expo-router', () => ({}));

const sendFromPage = (type: string, data: unknown = null) =>
  mockPage.onMessage(JSON.stringify({ type, data }));

function open(onVerify: (solution: string) => Promise<{ captchaResult: boolean }>) {
  const dialog = createRef<CaptchaHandle>();
  const onClose = jest.fn();
  const config = { prefix: 'abc123', sceneId: 'scene000' };
  render(<AliyunCaptcha ref={dialog} config={config} onVerify={onVerify} onClose={onClose} />);
  act(() => dialog.current!.open());
  return { dialog, onClose };
}

jest.spyOn(logger, 'error').mockImplementation();

beforeEach(() => {
  jest.useFakeTimers();
  mockShowResult.mockClear();
});
afterEach(() => jest.useRealTimers());

test.each([
  [
    'is accepted',
    async () => ({ captchaResult: true }),
    { captchaResult: true, bizResult: true },
    1,
  ],
  [
    'is rejected',
    async () => ({ captchaResult: false }),
    { captchaResult: false, bizResult: true },
    0,
  ],
  [
    'could not be checked',
    () => Promise.reject(new Error('Down')),
    { captchaResult: false, bizResult: false },
    0,
  ],
])('the captcha shows that a solution %s', async (_, onVerify, answer, closeCount) => {
  const { onClose } = open(onVerify);
  await act(async () => sendFromPage('verify', 'solution'));
  expect(mockShowResult).toHaveBeenCalledWith(answer);
  expect(onClose).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(500));
  expect(onClose).toHaveBeenCalledTimes(closeCount);
});

test('onClose is called once for a solved captcha, and again for a success after the user has closed it', async () => {
  const { dialog, onClose } = open(async () => ({ captchaResult: true }));
  await act(async () => sendFromPage('verify', 'solution'));
  act(() => dialog.current!.close());
  act(() => jest.advanceTimersByTime(1000));
  expect(onClose).toHaveBeenCalledTimes(1);

  act(() => dialog.current!.open());
  await act(async () => {
    sendFromPage('verify', 'solution');
    dialog.current!.close();
  });
  act(() => jest.advanceTimersByTime(1000));
  expect(onClose).toHaveBeenCalledTimes(3);
});

test('an error replaces the captcha until the user tries again', () => {
  open(jest.fn());
  act(() => mockPage.onMessage('no JSON'));
  expect(screen.queryByRole('alert')).toBeNull();
  act(() => sendFromPage('error', 'CDN script load failed'));
  screen.getByText('CDN script load failed');
  fireEvent.press(screen.getByText('重试'));
  expect(screen.queryByText('CDN script load failed')).toBeNull();
});
