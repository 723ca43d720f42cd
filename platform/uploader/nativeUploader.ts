import { NativeEventEmitter, type NativeModule, type TurboModule, TurboModuleRegistry } from 'react-native';
import type { NativeUploaderEvents, NativeUploaderModule } from './types';

/** Absent unless the build brings a module of that name. */
export const nativeUploader: NativeUploaderModule | undefined =
  TurboModuleRegistry.get<NativeUploaderModule & TurboModule>('DravelMultipartUploader') ?? undefined;

export const eventsOfUploader = (module: NativeUploaderModule): NativeUploaderEvents =>
  new NativeEventEmitter(module as NativeUploaderModule & NativeModule);
