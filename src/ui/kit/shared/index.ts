export { Avatar, type AvatarProps } from './Avatar';
export { Edit, EditGlass } from './editIcons';
export { EmptyState, type EmptyStateProps } from './EmptyState';
export { FullScreenLoading } from './FullScreenLoading';
export { ImageWithPreview, type ImageWithPreviewProps } from './ImageWithPreview';
export { RedDot, type RedDotType } from './RedDot';
export { TagTabs, type TagTabsProps } from './TagTabs';
export { ThemedActivityIndicator } from './ThemedActivityIndicator';
export { isWebAddress, openLink, openWebView, type WebPage } from './webPages';
