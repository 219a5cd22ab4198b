const nothing = () => {}
const copy = () => ({})

/** Ends React Native's own animations as soon as they begin. */
export const NativeAnimatedModule = {
  addListener: nothing,
  removeListeners: nothing,
  startOperationBatch: nothing,
  finishOperationBatch: nothing,
  createAnimatedNode: nothing,
  updateAnimatedNodeConfig: nothing,
  dropAnimatedNode: nothing,
  connectAnimatedNodes: nothing,
  disconnectAnimatedNodes: nothing,
  connectAnimatedNodeToView: nothing,
  disconnectAnimatedNodeFromView: nothing,
  restoreDefaultValues: nothing,
  setAnimatedNodeValue: nothing,
  setAnimatedNodeOffset: nothing,
  flattenAnimatedNodeOffset: nothing,
  extractAnimatedNodeOffset: nothing,
  startListeningToAnimatedNodeValue: nothing,
  stopListeningToAnimatedNodeValue: nothing,
  addAnimatedEventToView: nothing,
  removeAnimatedEventFromView: nothing,
  startAnimatingNode: (_id: number, _node: number, _config: object, end: (how: object) => void) =>
    void setImmediate(end, { finished: true }),
  stopAnimation: nothing,
}

/**
 * Worklets run in a second script engine, which is missing here: everything stays at the start of
 * its animation.
 */
export const MOTION = {
  __RUNTIME_KIND: 1,
  __workletsModuleProxy: {
    createSerializableNull: copy,
    createSerializableUndefined: copy,
    createSerializableBoolean: copy,
    createSerializableNumber: copy,
    createSerializableString: copy,
    createSerializableObject: copy,
    createSerializableArray: copy,
    createSerializableSet: copy,
    createSerializableFunction: copy,
    createSerializableWorklet: copy,
    createSerializableInitializer: copy,
    createShareable: copy,
    registerCustomSerializable: nothing,
    getStaticFeatureFlag: () => false,
    setDynamicFeatureFlag: nothing,
    getUIRuntimeHolder: copy,
    runOnUISync: nothing,
    runOnRuntimeSyncWithId: nothing,
    scheduleOnUI: nothing,
  },
  __reanimatedModuleProxy: {
    getStaticFeatureFlag: () => false,
    setDynamicFeatureFlag: nothing,
    markNodeAsRemovable: nothing,
    registerEventHandler: nothing,
    unregisterEventHandler: nothing,
    configureLayoutAnimationBatch: nothing,
  },
}
