import { CAPTCHA_SCRIPT_MAX_WAIT, CAPTCHA_SCRIPT_POLL_INTERVAL } from './captchaConfig';

/**
 * Converts a value to JavaScript text for a script element. Escapes "</script>", which would end
 * the element.
 */
export const toScriptLiteral = (value: unknown): string =>
  JSON.stringify(value).replace(/[<>&\u2028\u2029]/g, (character) => {
    return `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`;
  });

/**
 * A message that the captcha's page sends to the app. First comes "ready". Then, for each solution:
 * 1. The captcha service passes the solution to the page, which sends "verify" to the app.
 * 2. The app asks the server to check the solution, and passes the result to the page's function
 *    `handleVerifyResult`.
 * 3. The service shows the result, and the page sends "bizResult".
 */
export type CaptchaMessage =
  /** `data` is a text for developers. */
  | { type: 'log'; data: string }
  /** The captcha is visible. */
  | { type: 'ready'; data: null }
  /** The user has solved the captcha. `data` is the solution, which the server must check. */
  | { type: 'verify'; data: string }
  /** The captcha has shown the result. `data` is the `bizResult` that the app has sent. */
  | { type: 'bizResult'; data: unknown }
  /** The captcha cannot be used. `data` is the reason. */
  | { type: 'error'; data: string };

/*
 * The scripts below run in the captcha's page. They are strings, because the engine that runs the
 * app on phones does not keep the source text of functions.
 */

/** The options of the captcha service, which defines their names. */
export interface CaptchaServiceOptions {
  SceneId: string;
  mode: 'embed';
  /** The CSS selectors of the page's elements for the captcha. */
  element: string;
  button: string;
  slideStyle: { width: number; height: number };
  language: string;
  immediate: boolean;
  captchaLogoImg: string;
}

/**
 * Defines `post`, which sends a `CaptchaMessage` to the app: on phones through the web view's
 * bridge, in browsers to the parent window. The parent is always the app, which creates this page
 * from a string. So the target can be "*".
 */
export const SEND_TO_APP_SCRIPT = `
  function post(type, data) {
    var text = JSON.stringify({ type: type, data: data });
    if (window.ReactNativeWebView) window.ReactNativeWebView.postMessage(text);
    else window.parent.postMessage(text, '*');
  }
  function log(msg) {
    console.log(msg);
    try { post('log', msg); } catch (error) {}
  }`;

/**
 * Waits for the script of the captcha service, and shows the captcha. For each solution, the service
 * calls `captchaVerifyCallback` and waits for its promise, which `handleVerifyResult` resolves.
 */
export const buildStartCaptchaScript = (options: CaptchaServiceOptions) => `
  var pendingResolve = null;
  var checks = 0;

  function captchaVerifyCallback(captchaVerifyParam) {
    post('verify', String(captchaVerifyParam));
    return new Promise(function (resolve) { pendingResolve = resolve; });
  }
  function onBizResultCallback(bizResult) { post('bizResult', bizResult); }
  function onError(error) {
    var text = JSON.stringify(error);
    log('Captcha onError: ' + text);
    post('error', 'Captcha error: ' + text);
  }
  window.handleVerifyResult = function (result) {
    if (!pendingResolve) return;
    var resolve = pendingResolve;
    pendingResolve = null;
    resolve(result);
  };
  if (window.parent !== window) {
    window.addEventListener('message', function (event) {
      if (event.source === window.parent) window.handleVerifyResult(event.data);
    });
  }

  function setUp() {
    try {
      window.initAliyunCaptcha(Object.assign(${toScriptLiteral(options)}, {
        captchaVerifyCallback: captchaVerifyCallback,
        onBizResultCallback: onBizResultCallback,
        // The service passes the captcha to this function, but the page does not need it.
        getInstance: function () {},
        onError: onError
      }));
      post('ready', null);
    } catch (error) {
      post('error', String((error && error.message) || 'Captcha init failed'));
    }
  }
  function waitForScript() {
    checks += 1;
    if (typeof window.initAliyunCaptcha === 'function') setUp();
    else if (checks >= ${CAPTCHA_SCRIPT_MAX_WAIT}) post('error', 'Captcha script timeout');
    else setTimeout(waitForScript, ${CAPTCHA_SCRIPT_POLL_INTERVAL});
  }
  waitForScript();`;
