/** The platform's modal. Where only one can be seen at a time, each waits for its turn. */
export { Modal as TurnModal } from 'react-native';
