import type { WebPageProps } from './webPageProps';

/**
 * A web page within a screen. A browser does not say whether the page failed.
 * The browser leaves out the background of a page that is as dark as the app. "Canvas" is just that
 * background, so that the page's text stands out from it.
 */
export const WebPage = ({ address, title, onLoad }: WebPageProps) => (
  <iframe
    src={address}
    title={title}
    onLoad={onLoad}
    style={{ flex: 1, width: '100%', border: 'none', backgroundColor: 'Canvas' }}
  />
);
