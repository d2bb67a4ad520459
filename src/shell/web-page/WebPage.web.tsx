import type { WebPageProps } from './webPageProps';

/**
 * Returns whether the frame contains this app instead of the requested page. The app's server
 * returns the app for every unknown URL.
 */
function isFrameShowingThisApp(frame: HTMLIFrameElement): boolean {
  // Browsers return no `contentDocument` for pages of other servers. These pages never contain the
  // app.
  return Boolean(frame.contentDocument?.getElementById('root'));
}

/**
 * Permissions for pages of other servers. The list lacks the permissions to navigate the app and to
 * open alerts.
 */
const SANDBOX_PERMISSIONS =
  'allow-forms allow-popups allow-popups-to-escape-sandbox allow-same-origin allow-scripts';

const isSameOrigin = (url: string): boolean =>
  URL.canParse(url, location.href) && new URL(url, location.href).origin === location.origin;

/**
 * Shows a web page within a screen. Browsers hide errors on pages of other servers, so `onError` is
 * not called for these pages. Without the background "Canvas", some pages would be transparent and
 * hard to read.
 */
export const WebPage = ({ url, title, onLoad, onError }: WebPageProps) => (
  <iframe
    src={url}
    title={title}
    sandbox={isSameOrigin(url) ? undefined : SANDBOX_PERMISSIONS}
    onLoad={({ currentTarget }) => (isFrameShowingThisApp(currentTarget) ? onError() : onLoad())}
    style={{ flex: 1, width: '100%', border: 'none', backgroundColor: 'Canvas' }}
  />
);
