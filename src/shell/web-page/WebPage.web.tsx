import type { WebPageProps } from './webPageProps';

/** A web page within a screen. A browser does not say whether the page failed. */
export const WebPage = ({ address, title, onLoad }: WebPageProps) => (
  <iframe
    src={address}
    title={title}
    onLoad={onLoad}
    style={{ flex: 1, width: '100%', border: 'none', backgroundColor: 'white' }}
  />
);
