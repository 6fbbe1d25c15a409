package com.zivizuz.phone

import android.content.pm.PackageInfo
import android.content.pm.PackageManager
import android.content.pm.Signature
import android.net.Uri
import android.os.Build
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Reads who made an app's package. */
@Suppress("DEPRECATION")
class AppPackageModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("AppPackage")

    AsyncFunction("isVersionOfThisApp") { uri: String ->
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      val path = Uri.parse(uri).path ?: return@AsyncFunction false
      val update = context.packageManager.getPackageArchiveInfo(path, withSigners)
      val own = context.packageManager.getPackageInfo(context.packageName, withSigners)
      return@AsyncFunction update != null &&
        update.packageName == own.packageName &&
        signersOf(update).isNotEmpty() &&
        signersOf(update) == signersOf(own)
    }
  }

  // Before Android 12 a package file's certificates are read only when the old flag is there as well.
  private val withSigners = when {
    Build.VERSION.SDK_INT >= Build.VERSION_CODES.P ->
      PackageManager.GET_SIGNING_CERTIFICATES or PackageManager.GET_SIGNATURES
    else -> PackageManager.GET_SIGNATURES
  }

  private fun signersOf(info: PackageInfo): Set<Signature> {
    val signers = when {
      Build.VERSION.SDK_INT >= Build.VERSION_CODES.P -> info.signingInfo?.apkContentsSigners
      else -> info.signatures
    }
    return signers?.toSet() ?: emptySet()
  }
}
