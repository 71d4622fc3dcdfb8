export {
  browserSubscription,
  devicePushPermission,
  disablePush,
  enablePush,
  pushOwner,
  syncPushSubscription,
  urlBase64ToBytes,
} from './push'
export {
  appServerOn,
  listPushDevices,
  type PushDevice,
  pushServerConfig,
  removePushDevice,
  sendTestPush,
} from './pushServer'
export { currentPushEnvironment, type PushEnvironment, type PushSupport, pushSupport } from './support'
