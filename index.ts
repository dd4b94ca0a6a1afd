// What must stand before the first screen is loaded, in this order; the router comes last.
import '@/src/shell/start-up';
import '@/src/places/closed-task';
import '@/src/widgets/refresh';
import 'expo-router/entry';
