import type { WebPageProps } from './webPageProps';

/**
 * Returns whether the frame contains this app instead of the requested page. The app's server
 * returns the app for every unknown URL.
 */
function containsApp(frame: HTMLIFrameElement): boolean {
  // For pages of other servers, `contentDocument` is null, so the result is false.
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
 * Shows a web page within a screen. Errors on pages of other servers cannot be detected. If the
 * page has the same colour scheme as the app, browsers make the frame transparent. The frame
 * therefore has the browser's default background ("Canvas"), so that the text is readable.
 */
export const WebPage = ({ url, title, onLoad, onError }: WebPageProps) => (
  <iframe
    src={url}
    title={title}
    sandbox={isSameOrigin(url) ? undefined : SANDBOX_PERMISSIONS}
    onLoad={({ currentTarget }) => (containsApp(currentTarget) ? onError() : onLoad())}
    style={{ flex: 1, width: '100%', border: 'none', backgroundColor: 'Canvas' }}
  />
);
