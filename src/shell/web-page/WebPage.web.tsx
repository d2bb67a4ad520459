import type { WebPageProps } from './webPageProps';

/**
 * Whether the frame shows this app instead of a page. The app's server responds with the app to
 * every unknown URL.
 */
function showsApp(frame: HTMLIFrameElement): boolean {
  // The document is null for pages of other servers.
  return Boolean(frame.contentDocument?.getElementById('root'));
}

/**
 * Permissions for other servers' pages. They cannot navigate the app or open alerts in its name.
 */
const SANDBOX_PERMISSIONS =
  'allow-forms allow-popups allow-popups-to-escape-sandbox allow-same-origin allow-scripts';

const isSameOrigin = (url: string): boolean =>
  URL.canParse(url, location.href) && new URL(url, location.href).origin === location.origin;

/**
 * Shows a web page within a screen. Failures of other servers' pages cannot be detected. Browsers
 * make a frame transparent if its page has the same colour scheme as the app, so the frame has the
 * browser's default background ("Canvas"), on which the page's text is readable.
 */
export const WebPage = ({ url, title, onLoad, onError }: WebPageProps) => (
  <iframe
    src={url}
    title={title}
    sandbox={isSameOrigin(url) ? undefined : SANDBOX_PERMISSIONS}
    onLoad={({ currentTarget }) => (showsApp(currentTarget) ? onError() : onLoad())}
    style={{ flex: 1, width: '100%', border: 'none', backgroundColor: 'Canvas' }}
  />
);
