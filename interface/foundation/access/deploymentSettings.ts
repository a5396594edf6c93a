/**
 * What the deployment gives when the pages are packaged, from the environment of the build. An installation without the
 * identity service's token runs with the local owner, and nobody signs in.
 */
export const deploymentSettings = {
  identityUrl: text(import.meta.env.ORVEL_IDENTITY_URL),
  identityAnonymousToken: text(import.meta.env.ORVEL_IDENTITY_ANONYMOUS_TOKEN),
  /** The hosted web application, which creates a new user's firm. */
  webApplicationUrl: text(import.meta.env.ORVEL_WEB_APPLICATION_URL),
  /** Where a new user may link the sign-up to an earlier visit of the public site. */
  attributionUrl: text(import.meta.env.ORVEL_ATTRIBUTION_URL),
  /** The console of the people who run the deployment. */
  administrationUrl: text(import.meta.env.ORVEL_ADMINISTRATION_URL),
  /** Where the application is downloaded from. */
  downloadUrl: text(import.meta.env.ORVEL_DOWNLOAD_URL),
  termsUrl: text(import.meta.env.ORVEL_TERMS_URL),
  contactAddress: text(import.meta.env.ORVEL_CONTACT_ADDRESS) || "contact@orvel.example",
  dataProtectionAddress: text(import.meta.env.ORVEL_DATA_PROTECTION_ADDRESS) || "dpo@orvel.example",
}

export type DeploymentSettings = typeof deploymentSettings

function text(value: unknown): string {
  return typeof value === "string" ? value.trim().replace(/\/+$/, "") : ""
}
