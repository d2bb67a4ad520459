/**
 * React Native's modal. The versions for iOS and Android work around problems of these platforms.
 */
export { Modal as PlatformModal } from 'react-native';
