/**
 * The JavaScript of the captcha's page. It is a string, because the engine that runs the app on
 * phones does not keep the source text of functions. Use only ES2015, which old web views support.
 *
 * The page sends `CaptchaPageMessage`s to the app. The app passes the result of the server's check
 * to `handleVerifyResult`.
 */
export const CAPTCHA_PAGE_SCRIPT = `
  function post(type, data) {
    const message = JSON.stringify({ type, data });
    if (window.ReactNativeWebView) window.ReactNativeWebView.postMessage(message);
    // The parent is always the app, so the target origin need not be restricted.
    else window.parent.postMessage(message, '*');
  }

  function log(text) {
    console.log(text);
    post('log', text);
  }

  window.handleVerifyResult = () => {};

  // In browsers, this page runs in an iframe, and receives the server's result as a message.
  if (window.parent !== window) {
    window.addEventListener('message', (event) => {
      if (event.source === window.parent) window.handleVerifyResult(event.data);
    });
  }

  function showCaptcha(options) {
    // The captcha service defines the names of these functions.
    const callbacks = {
      // Called with the user's solution. Resolves to the result of the server's check.
      captchaVerifyCallback(captchaVerifyParam) {
        post('verify', String(captchaVerifyParam));
        return new Promise((resolve) => {
          window.handleVerifyResult = resolve;
        });
      },
      onBizResultCallback(bizResult) {
        post('bizResult', bizResult);
      },
      // Receives an object that controls the captcha. This page does not need the object.
      getInstance() {},
      onError(error) {
        const text = error instanceof Error ? error.message : JSON.stringify(error);
        log('Captcha onError: ' + text);
        post('error', 'Captcha error: ' + text);
      },
    };
    try {
      window.initAliyunCaptcha(Object.assign(callbacks, options));
      post('ready', null);
    } catch (error) {
      post('error', String((error && error.message) || 'Captcha init failed'));
    }
  }

  // Shows the captcha as soon as the service's script has defined its function.
  function startCaptcha(options, maxChecks, checkIntervalMs) {
    if (typeof window.initAliyunCaptcha === 'function') showCaptcha(options);
    else if (maxChecks <= 1) post('error', 'Captcha script timeout');
    else setTimeout(startCaptcha, checkIntervalMs, options, maxChecks - 1, checkIntervalMs);
  }`;
