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
    return null;
  },
}));
jest.mock('@/ui/kit', () => ({
  ...jest.requireActual('@/ui/kit/overlay/OverlayModal'),
  Toaster: () => null,
}));
jest.mock('expo-router', () => ({}));

const sendFromPage = (type: string, data: unknown = null) =>
  mockPage.onMessage(JSON.stringify({ type, data }), mockShowResult);

function openCaptcha(onVerify: (solution: string) => Promise<{ captchaResult: boolean }>) {
  const dialog = createRef<CaptchaHandle>();
  const onClose = jest.fn();
  const config = { prefix: 'abc123', sceneId: 'scene000' };
  render(<AliyunCaptcha ref={dialog} config={config} onVerify={onVerify} onClose={onClose} />);
  const open = () => act(() => dialog.current!.open());
  open();
  return { open, onClose };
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
  const { onClose } = openCaptcha(onVerify);
  await act(async () => sendFromPage('verify', 'solution'));
  expect(mockShowResult).toHaveBeenCalledWith(answer);
  expect(onClose).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(500));
  expect(onClose).toHaveBeenCalledTimes(closeCount);
});

test('a late success does not close a captcha that the user has opened in the meantime', async () => {
  let succeed = (): void => undefined;
  const { open, onClose } = openCaptcha(
    () => new Promise((resolve) => (succeed = () => resolve({ captchaResult: true }))),
  );
  sendFromPage('verify', 'solution');
  fireEvent.press(screen.getByText('✕'));
  open();
  await act(async () => succeed());
  act(() => jest.advanceTimersByTime(1000));
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('✕')).not.toBeNull();
});

test('an error replaces the captcha until the user tries again', () => {
  openCaptcha(jest.fn());
  act(() => mockPage.onMessage('no JSON', mockShowResult));
  expect(screen.queryByRole('alert')).toBeNull();
  act(() => sendFromPage('error', 'CDN script load failed'));
  screen.getByText('CDN script load failed');
  fireEvent.press(screen.getByText('重试'));
  expect(screen.queryByText('CDN script load failed')).toBeNull();
});
