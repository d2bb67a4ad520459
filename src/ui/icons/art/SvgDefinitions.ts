import type { ComponentType, PropsWithChildren } from 'react';
import { Defs } from 'react-native-svg';

/** `Defs` with the `children` prop, which the library's types for browsers lack. */
export const SvgDefinitions = Defs as ComponentType<PropsWithChildren>;
