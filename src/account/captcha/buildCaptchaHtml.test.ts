/*
 * Runs the scripts of the generated page in the test's own window, with a fake captcha service and
 * a fake app bridge. The tests then play the service by calling the options it received, and check
 * the messages that the page posts.
 */
import { buildCaptchaHtml } from './buildCaptchaHtml';

/** The options that the captcha service receives. Contains only the options that the tests need. */
interface CaptchaOptions {
  SceneId: string;
  language: string;
  slideStyle: object;
  captchaVerifyCallback: (solution: string) => Promise<object>;
  onError: (error: object) => void;
}

/**
 * `sceneId` would end the script element and set `stolen` if it were not escaped. `language` holds
 * characters that need care inside a string literal.
 */
const config = {
  region: 'cn',
  prefix: 'abc123',
  sceneId: '</script><script>stolen = 1',
  slideWidth: 320,
  slideHeight: 40,
  language: '"\u2028\\',
};

const page = window as unknown as Record<string, unknown> & {
  handleVerifyResult: (result: object) => void;
};

/**
 * Runs the page's scripts like a web view. Returns the messages that the page sends to the app.
 * Leave out `initAliyunCaptcha` to simulate that the service's script has not loaded.
 */
function runPage(initAliyunCaptcha?: (options: CaptchaOptions) => void) {
  const messages: { type: string; data: unknown }[] = [];
  page.initAliyunCaptcha = initAliyunCaptcha;
  page.ReactNativeWebView = { postMessage: (text: string) => messages.push(JSON.parse(text)) };
  // Parsing does not run the scripts, so each inline one is evaluated globally, in page order,
  // where later scripts see its functions. The service's script has a `src` and is skipped.
  const { scripts } = new DOMParser().parseFromString(buildCaptchaHtml(config), 'text/html');
  for (const { src, text } of Array.from(scripts)) if (!src) window.eval(text);
  return messages;
}

test('the service receives the unchanged configuration and the result of a solution', async () => {
  let options = {} as CaptchaOptions;
  const messages = runPage((receivedOptions) => (options = receivedOptions));
  expect(messages).toEqual([{ type: 'ready', data: null }]);
  expect(options).toMatchObject({ SceneId: config.sceneId, language: config.language });
  expect(page.AliyunCaptchaConfig).toEqual({ region: 'cn', prefix: 'abc123' });
  expect(page.stolen).toBeUndefined();

  // Not awaited yet: the promise stays pending until `handleVerifyResult` is called below.
  const answer = options.captchaVerifyCallback('solution');
  expect(messages.at(-1)).toEqual({ type: 'verify', data: 'solution' });
  page.handleVerifyResult({ captchaResult: true, bizResult: true });
  await expect(answer).resolves.toEqual({ captchaResult: true, bizResult: true });
  jest.spyOn(console, 'log').mockImplementation();
  options.onError({ code: 7 });
  expect(messages.at(-1)).toEqual({ type: 'error', data: 'Captcha error: {"code":7}' });
});

test('the page reports why the service could not start', () => {
  const messages = runPage(() => {
    throw new Error('No such scene');
  });
  expect(messages).toEqual([{ type: 'error', data: 'No such scene' }]);
});

test('the page reports a timeout if the script of the service never loads', () => {
  // Must precede `runPage`, which starts the first timer.
  jest.useFakeTimers();
  const messages = runPage();
  // The 50 checks run at 0, 100, 200 ms and so on, so the last is at 4900 ms. At 4800 ms one check
  // is still left.
  jest.advanceTimersByTime(4800);
  expect(messages).toEqual([]);
  jest.advanceTimersByTime(5000);
  expect(messages).toEqual([{ type: 'error', data: 'Captcha script timeout' }]);
  jest.useRealTimers();
});
