export {
  convertServerFavoriteToItem,
  normalizeTransferStatus,
  type MoneyTransferStatus,
} from './convertServerFavorite';
export * from './favoriteDisplay';
export * from './favoritesApi';
export {
  isFavorited,
  removeFavoriteByMessageId,
  syncServerMessageFavorites,
  toggleFavoriteAsync,
  type ToggleFavoriteResult,
} from './favoritesList';
export * from './serverValues';
