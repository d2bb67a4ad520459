export { LoadingScreen } from './later/LoadingScreen';
export { later, screen } from './later/later';
export { Messages } from './messages/Messages';
export { RootLayout } from './start/RootLayout';
export { Layout } from './tabs/Layout';
export { tabPage } from './tabs/tabPage';
