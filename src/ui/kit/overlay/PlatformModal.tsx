/**
 * React Native's modal, for browsers. iPhones and Android use the other `PlatformModal` files,
 * which work around problems of these platforms.
 */
export { Modal as PlatformModal } from 'react-native';
