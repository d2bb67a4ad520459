export { FullscreenInput } from '@/chat/fullscreen-input/FullscreenInput';
export { ChatBubble } from '@/chat/style/bubble/ChatBubble';
export { ReadReceiptStyle } from '@/chat/style/receipt/ReadReceiptStyle';
