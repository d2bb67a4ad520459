import type { WebPageProps } from './webPageProps';

/**
 * Returns whether the frame contains this app instead of the requested page. The app's server
 * returns the app for every unknown URL.
 */
function isFrameShowingThisApp(frame: HTMLIFrameElement): boolean {
  // The app's own page contains an element with the id `root`, so a frame with this element shows
  // the app itself. `contentDocument` is null for pages of another origin, which cannot be the app.
  return Boolean(frame.contentDocument?.getElementById('root'));
}

/**
 * The permissions of pages from other servers. `allow-top-navigation` and `allow-modals` are left
 * out, so that these pages can neither replace the app with another page nor open alerts.
 */
const SANDBOX_PERMISSIONS =
  'allow-forms allow-popups allow-popups-to-escape-sandbox allow-same-origin allow-scripts';

const isSameOrigin = (url: string): boolean =>
  URL.canParse(url, location.href) && new URL(url, location.href).origin === location.origin;

/**
 * Shows a web page on the browser's default background, so that pages without a background are
 * readable. `onError` is called only for pages of the app's own server, because browsers hide the
 * errors of other pages.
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
