export { Bill } from '@/economy/bills/Bill';
export { Invite } from '@/economy/invitations/Invite';
export { Transfer } from '@/economy/transfers/create/Transfer';
export { TransferDetail } from '@/economy/transfers/detail/TransferDetail';
export { Assets } from '@/economy/wallet/Assets';
