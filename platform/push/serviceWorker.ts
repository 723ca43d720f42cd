/** Absent on plain HTTP, and in some private windows. Only the browser's twins come here. */
export const workers = (): ServiceWorkerContainer | undefined => navigator.serviceWorker;

/** There is one only after notifications were allowed. */
export const workerRegistration = async () => workers()?.getRegistration();
