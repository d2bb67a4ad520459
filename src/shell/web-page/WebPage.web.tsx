import type { WebPageProps } from './webPageProps';

/** Our server gives the app itself for every address that it does not know. */
function isApp(frame: HTMLIFrameElement): boolean {
  // The browser shows only pages of the app's own server to it.
  return Boolean(frame.contentDocument?.getElementById('root'));
}

/** Pages of others run their own scripts, but they do not lead the app away or speak for it. */
const LIMITS =
  'allow-forms allow-popups allow-popups-to-escape-sandbox allow-same-origin allow-scripts';

const isOwn = (address: string): boolean =>
  URL.canParse(address, location.href) &&
  new URL(address, location.href).origin === location.origin;

/**
 * A web page within a screen. A browser does not say whether the page of another server failed.
 * The browser leaves out the background of a page that is as dark as the app. "Canvas" is just that
 * background, so that the page's text stands out from it.
 */
export const WebPage = ({ address, title, onLoad, onError }: WebPageProps) => (
  <iframe
    src={address}
    title={title}
    sandbox={isOwn(address) ? undefined : LIMITS}
    onLoad={({ currentTarget }) => (isApp(currentTarget) ? onError() : onLoad())}
    style={{ flex: 1, width: '100%', border: 'none', backgroundColor: 'Canvas' }}
  />
);
