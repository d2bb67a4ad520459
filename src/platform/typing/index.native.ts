import { Platform } from 'react-native';
import { androidTyping } from './androidTyping';
import { iphoneTyping } from './iphoneTyping';

export const typing = Platform.OS === 'ios' ? iphoneTyping : androidTyping;
