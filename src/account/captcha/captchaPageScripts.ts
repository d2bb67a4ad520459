import {
  ALIYUN_CAPTCHA_SCRIPT_URL,
  CAPTCHA_SCRIPT_MAX_WAIT as MAX_CHECKS,
  CAPTCHA_SCRIPT_POLL_INTERVAL as CHECK_INTERVAL_MS,
} from './captchaConfig';

/**
 * A message that the captcha's page sends to the app. When the user has solved the captcha, the
 * page sends "verify". The app then passes the server's decision to the page's function
 * `handleVerifyResult`. The page shows the decision, and sends "bizResult".
 */
export type CaptchaPageMessage =
  | { type: 'log'; data: string }
  /** The captcha is visible. */
  | { type: 'ready'; data: null }
  /**
   * The user has solved the captcha, for example by moving a slider. `data` is the solution, which
   * the app must send to the server.
   */
  | { type: 'verify'; data: string }
  /**
   * `data` is whether the action that the captcha protects, such as sending a code by SMS, has
   * succeeded.
   */
  | { type: 'bizResult'; data: boolean }
  /** The captcha cannot be used. `data` is the reason. */
  | { type: 'error'; data: string };

/** Identifies this app to the captcha service. */
interface CaptchaServiceAccount {
  region: string;
  prefix: string;
}

/**
 * The options that the captcha service expects. The service defines their names, so do not rename
 * them.
 */
interface CaptchaServiceOptions {
  SceneId: string;
  mode: 'embed';
  /** The CSS selector of the element that will contain the captcha. */
  element: string;
  /** The CSS selector of a button that the service expects. The page hides this button. */
  button: string;
  slideStyle: { width: number; height: number };
  language: string;
  immediate: boolean;
  captchaLogoImg: string;
}

const escapeAttribute = (text: string): string =>
  text.replace(/[&"'<>]/g, (character) => `&#${character.charCodeAt(0)};`);

/**
 * Converts a value to JavaScript text for a script element. Escapes "</script>", which would end
 * the element.
 */
const toScriptLiteral = (value: unknown): string =>
  JSON.stringify(value).replace(/[<>&\u2028\u2029]/g, (character) => {
    return `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`;
  });

/*
 * The scripts below run in the captcha's page. They are strings, because the engine that runs the
 * app on phones does not keep the source text of functions.
 */

/**
 * Defines the function `post`, which sends a `CaptchaPageMessage` to the app, and the function `log`.
 * In browsers, the receiver can be "*" (any page), because the parent window is always the app, which
 * has created this page.
 */
const SEND_TO_APP_SCRIPT = `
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
 * Waits for the script of the captcha service, and shows the captcha. After the user has solved the
 * captcha, the service waits until the app calls `handleVerifyResult`.
 */
const buildStartCaptchaScript = (options: CaptchaServiceOptions) => `
  var pendingResolve = null;
  var checks = 0;

  function captchaVerifyCallback(captchaVerifyParam) {
    post('verify', String(captchaVerifyParam));
    return new Promise(function (resolve) { pendingResolve = resolve; });
  }
  function onBizResultCallback(bizResult) { post('bizResult', bizResult); }
  function onError(error) {
    var text = error instanceof Error ? error.message : JSON.stringify(error);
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
    else if (checks >= ${MAX_CHECKS}) post('error', 'Captcha script timeout');
    else setTimeout(waitForScript, ${CHECK_INTERVAL_MS});
  }
  waitForScript();`;

/** Builds the script elements that show the captcha in the page. Their order matters. */
export const buildCaptchaScriptElements = (
  account: CaptchaServiceAccount,
  options: CaptchaServiceOptions,
): string => `<script>${SEND_TO_APP_SCRIPT}
  window.AliyunCaptchaConfig = ${toScriptLiteral(account)};
</script>
<script src="${escapeAttribute(ALIYUN_CAPTCHA_SCRIPT_URL)}"
  onload="log('Script loaded')"
  onerror="log('ERROR: Script load failed'); post('error', 'CDN script load failed')"></script>
<script>${buildStartCaptchaScript(options)}
</script>`;
