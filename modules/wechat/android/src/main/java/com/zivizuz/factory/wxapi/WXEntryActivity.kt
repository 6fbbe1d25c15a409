package com.zivizuz.factory.wxapi

import android.app.Activity
import android.os.Bundle

/** How WeChat brings the user back. It calls everything sent, so its answer says nothing. */
class WXEntryActivity : Activity() {
  override fun onCreate(savedInstanceState: Bundle?) {
    super.onCreate(savedInstanceState)
    // The phone may have ended the app meanwhile.
    if (isTaskRoot) packageManager.getLaunchIntentForPackage(packageName)?.let(::startActivity)
    finish()
  }
}
