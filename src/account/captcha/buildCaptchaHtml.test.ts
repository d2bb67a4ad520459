import { buildCaptchaHtml } from './buildCaptchaHtml';

/** What the service gets, as far as it answers here. */
interface Options {
  SceneId: string;
  language: string;
  slideStyle: object;
  captchaVerifyCallback: (solution: string) => Promise<object>;
  onError: (error: object) => void;
}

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

/** Runs the page as a phone's web view does, with a service that has loaded or not. */
function open(initAliyunCaptcha?: (options: Options) => void) {
  const said: { type: string; data: unknown }[] = [];
  page.initAliyunCaptcha = initAliyunCaptcha;
  page.ReactNativeWebView = { postMessage: (text: string) => said.push(JSON.parse(text)) };
  const { scripts } = new DOMParser().parseFromString(buildCaptchaHtml(config), 'text/html');
  for (const { src, text } of Array.from(scripts)) if (!src) window.eval(text);
  return said;
}

test('the service gets the configuration as it is, and the answer to what was solved', async () => {
  let options = {} as Options;
  const said = open((given) => (options = given));
  expect(said).toEqual([{ type: 'ready', data: null }]);
  expect(options).toMatchObject({ SceneId: config.sceneId, language: config.language });
  expect(page.AliyunCaptchaConfig).toEqual({ region: 'cn', prefix: 'abc123' });
  expect(page.stolen).toBeUndefined();

  const answer = options.captchaVerifyCallback('solution');
  expect(said.at(-1)).toEqual({ type: 'verify', data: 'solution' });
  page.handleVerifyResult({ captchaResult: true, bizResult: true });
  await expect(answer).resolves.toEqual({ captchaResult: true, bizResult: true });
  jest.spyOn(console, 'log').mockImplementation();
  options.onError({ code: 7 });
  expect(said.at(-1)).toEqual({ type: 'error', data: 'Captcha error: {"code":7}' });
});

test('a service that fails to start says why', () => {
  const said = open(() => {
    throw new Error('No such scene');
  });
  expect(said).toEqual([{ type: 'error', data: 'No such scene' }]);
});

test('the page gives up on a service that never comes', () => {
  jest.useFakeTimers();
  const said = open();
  jest.advanceTimersByTime(4800);
  expect(said).toEqual([]);
  jest.advanceTimersByTime(5000);
  expect(said).toEqual([{ type: 'error', data: 'Captcha script timeout' }]);
  jest.useRealTimers();
});
