/*
 * Sets up push handling first, then registers the app's root component.
 */
import 'react-native-gesture-handler';
import { registerRootComponent } from 'expo';
import App from './App';
import { setUpPush } from './push/setUpPush';

setUpPush();
registerRootComponent(App);
