export { runAfterTopModal as afterModal } from './ModalRow';
