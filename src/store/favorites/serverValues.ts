/* The values that the server uses in its favourite messages. */

export enum FavoriteResponseType {
  Audio = 'AUDIO',
  Image = 'IMAGE',
  Text = 'TEXT',
  Transfer = 'TRANSFER',
}

/** The types of messages by which users can filter their favourites. */
export enum FavoriteListType {
  Audio = 'AUDIO',
  Image = 'IMAGE',
  Text = 'TEXT',
  Transfer = 'TRANSFER',
}

export enum FavoriteSenderType {
  Bot = 'BOT',
  User = 'USER',
}

export enum FavoriteMessageType {
  Audio = 'AUDIO',
  CallRecord = 'CALL_RECORD',
  Card = 'CARD',
  File = 'FILE',
  Forward = 'FORWARD',
  Image = 'IMAGE',
  Location = 'LOCATION',
  Poke = 'POKE',
  Recall = 'RECALL',
  RedPacket = 'RED_PACKET',
  Sticker = 'STICKER',
  System = 'SYSTEM',
  Text = 'TEXT',
  Transfer = 'TRANSFER',
  Video = 'VIDEO',
}

export enum FavoriteMessageStatus {
  Delivered = 'DELIVERED',
  Failed = 'FAILED',
  Read = 'READ',
  Recalled = 'RECALLED',
  Sending = 'SENDING',
  Sent = 'SENT',
}

export enum TransferContentStatus {
  Accepted = 'ACCEPTED',
  Expired = 'EXPIRED',
  Pending = 'PENDING',
  Rejected = 'REJECTED',
}

export enum CallRecordContentStatus {
  Cancelled = 'cancelled',
  Connected = 'connected',
}

export enum CurrencyType {
  Pirra = 'pirra',
  TimedPirra = 'timed_pirra',
}

export enum PacketType {
  Fixed = 'fixed',
  Random = 'random',
}

export enum RedPacketContentStatus {
  Claimed = 'claimed',
  Expired = 'expired',
  Issued = 'issued',
}
