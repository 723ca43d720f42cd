/** The family's own Firebase project. Without its file the app builds and runs, and gets no push. */
module.exports = (config) => {
  const googleServicesFile = process.env.VINTO_GOOGLE_SERVICES;
  return googleServicesFile ? { ...config, android: { ...config.android, googleServicesFile } } : config;
};
