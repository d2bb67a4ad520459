import { configure } from '@testing-library/react-native';

// `findBy…` and `waitFor` need a long timeout on busy machines.
configure({ asyncUtilTimeout: 30_000 });
