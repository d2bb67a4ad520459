export { onceTopHasGone as afterModal } from './ModalRow';
