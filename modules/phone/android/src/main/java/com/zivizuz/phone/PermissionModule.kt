package com.zivizuz.phone

import android.content.Context
import android.location.LocationManager
import android.os.Build
import android.provider.Settings
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Whether the phone lets apps do what they have been allowed. */
class PermissionModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("PermissionModule")

    AsyncFunction("checkLocationServiceEnable") {
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      return@AsyncFunction isLocationOn(context)
    }
  }

  @Suppress("DEPRECATION")
  private fun isLocationOn(context: Context): Boolean {
    if (Build.VERSION.SDK_INT < Build.VERSION_CODES.P)
      return Settings.Secure.getInt(context.contentResolver, Settings.Secure.LOCATION_MODE, 0) != 0
    val locations = context.getSystemService(Context.LOCATION_SERVICE) as LocationManager
    return locations.isLocationEnabled
  }
}
