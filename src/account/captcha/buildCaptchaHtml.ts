import {
  ALIYUN_CAPTCHA_SCRIPT_URL,
  CAPTCHA_LOGO_URL,
  CAPTCHA_SCRIPT_MAX_WAIT,
  CAPTCHA_SCRIPT_POLL_INTERVAL,
  type CaptchaConfig,
} from './captchaConfig';

/**
 * Converts a value to JavaScript text for a script element. Escapes "</script>", which would end
 * the element.
 */
const toScriptLiteral = (value: unknown): string =>
  JSON.stringify(value).replace(/[<>&\u2028\u2029]/g, (character) => {
    return `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`;
  });

const escapeAttribute = (text: string): string =>
  text.replace(/[&"'<>]/g, (character) => `&#${character.charCodeAt(0)};`);

const buildCaptchaCss = (titleColor: string) => `
  * { margin: 0; padding: 0; box-sizing: border-box; }
  html, body {
    width: 100%; height: 100%; overflow: hidden; background: transparent;
    font-family: -apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, sans-serif;
  }
  .container {
    display: flex; flex-direction: column; align-items: center; justify-content: center;
    width: 100%; height: 100%; padding: 16px 8px; gap: 16px;
  }
  .title { font-size: 18px; font-weight: 600; color: ${titleColor}; }
  #captcha-element {
    display: flex; justify-content: center; width: 100%; min-height: 40px; overflow: hidden;
  }
  #captcha-element > div { max-width: 100%; }
  #captcha-button { display: none; }`;

/** A message that the page sends to the app. */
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

/** The options of the captcha service, which defines their names. */
interface CaptchaServiceOptions {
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
 * Sends messages to the app as JSON: on phones through the web view's bridge, in browsers to the
 * parent window.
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
 * Waits for the script of the captcha service, and shows the captcha. Then, for each solution:
 * 1. The service calls `captchaVerifyCallback` with the solution, and waits for its promise.
 * 2. The page sends the message "verify" to the app, which asks the server to check the solution.
 * 3. The app passes a `CaptchaResult` to `handleVerifyResult`, which resolves the promise.
 * 4. The service shows the result, and the page sends the message "bizResult".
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

/** Builds the HTML page that shows the captcha. The page and the app communicate by messages. */
export function buildCaptchaHtml(
  { region, prefix, sceneId, slideWidth, slideHeight, language }: Required<CaptchaConfig>,
  titleColor = '#333',
): string {
  const options: CaptchaServiceOptions = {
    SceneId: sceneId,
    mode: 'embed',
    element: '#captcha-element',
    button: '#captcha-button',
    slideStyle: { width: slideWidth, height: slideHeight },
    language,
    immediate: true,
    captchaLogoImg: CAPTCHA_LOGO_URL,
  };
  return `<!DOCTYPE html>
<html lang="zh">
<head>
<meta charset="UTF-8">
<meta name="viewport" content="width=device-width, initial-scale=1.0, maximum-scale=1.0, user-scalable=no">
<style>${buildCaptchaCss(titleColor)}</style>
</head>
<body>
<div class="container">
  <div class="title">安全验证</div>
  <div id="captcha-element"></div>
  <button id="captcha-button">点击进行验证</button>
</div>
<script>${SEND_TO_APP_SCRIPT}
  window.AliyunCaptchaConfig = ${toScriptLiteral({ region, prefix })};
</script>
<script src="${escapeAttribute(ALIYUN_CAPTCHA_SCRIPT_URL)}"
  onload="log('Script loaded')"
  onerror="log('ERROR: Script load failed'); post('error', 'CDN script load failed')"></script>
<script>${buildStartCaptchaScript(options)}
</script>
</body>
</html>`;
}
