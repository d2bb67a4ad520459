import type { WebPageProps } from './webPageProps';

/**
 * Whether the frame shows this app instead of a page. The app's server responds with the app to
 * every unknown address.
 */
function showsApp(frame: HTMLIFrameElement): boolean {
  // The document is null for pages of other servers.
  return Boolean(frame.contentDocument?.getElementById('root'));
}

/**
 * Permissions for other servers' pages. They cannot navigate the app or open alerts in its name.
 */
const SANDBOX =
  'allow-forms allow-popups allow-popups-to-escape-sandbox allow-same-origin allow-scripts';

const isSameOrigin = (address: string): boolean =>
  URL.canParse(address, location.href) &&
  new URL(address, location.href).origin === location.origin;

/**
 * Shows a web page within a screen. Failures of other servers' pages cannot be detected. Browsers
 * make a frame transparent if its page has the same colour scheme as the app, so the frame has the
 * browser's default background ("Canvas"), on which the page's text is readable.
 */
export const WebPage = ({ address, title, onLoad, onError }: WebPageProps) => (
  <iframe
    src={address}
    title={title}
    sandbox={isSameOrigin(address) ? undefined : SANDBOX}
    onLoad={({ currentTarget }) => (showsApp(currentTarget) ? onError() : onLoad())}
    style={{ flex: 1, width: '100%', border: 'none', backgroundColor: 'Canvas' }}
  />
);
