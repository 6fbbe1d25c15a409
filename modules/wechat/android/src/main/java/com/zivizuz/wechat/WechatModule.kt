package com.zivizuz.wechat

import android.net.Uri
import com.tencent.mm.opensdk.modelbiz.WXLaunchMiniProgram
import com.tencent.mm.opensdk.modelmsg.SendMessageToWX
import com.tencent.mm.opensdk.modelmsg.WXImageObject
import com.tencent.mm.opensdk.modelmsg.WXMediaMessage
import com.tencent.mm.opensdk.modelmsg.WXMiniProgramObject
import com.tencent.mm.opensdk.modelmsg.WXWebpageObject
import com.tencent.mm.opensdk.openapi.IWXAPI
import com.tencent.mm.opensdk.openapi.WXAPIFactory
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import expo.modules.kotlin.records.Field
import expo.modules.kotlin.records.Record
import java.io.IOException
import java.util.UUID

/** A mini program's page where it has a `userName`, else a link where it has a `url`, else the picture alone. */
class Message : Record {
  @Field
  val title: String = ""

  @Field
  val text: String = ""

  @Field
  val url: String = ""

  /** A file on this phone. */
  @Field
  val picture: String? = null

  @Field
  val userName: String = ""

  @Field
  val path: String = ""

  @Field
  val type: Int = 0
}

/** Hands things to WeChat. Each function answers whether it has taken them. */
class WechatModule : Module() {
  private var wechat: IWXAPI? = null

  private val context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  override fun definition() = ModuleDefinition {
    Name("Wechat")

    // Only iPhones need the link.
    AsyncFunction("register") { appId: String, _: String ->
      val api = WXAPIFactory.createWXAPI(context, appId, true)
      wechat = api
      return@AsyncFunction api.registerApp(appId)
    }

    AsyncFunction("isInstalled") {
      return@AsyncFunction wechat?.isWXAppInstalled() ?: false
    }

    AsyncFunction("send") { message: Message, scene: Int ->
      val request = SendMessageToWX.Req()
      request.transaction = UUID.randomUUID().toString()
      request.message = contentOf(message)
      request.scene = scene
      return@AsyncFunction wechat?.sendReq(request) ?: false
    }

    AsyncFunction("openProgram") { userName: String, path: String, type: Int ->
      val request = WXLaunchMiniProgram.Req()
      request.userName = userName
      request.path = path
      request.miniprogramType = type
      return@AsyncFunction wechat?.sendReq(request) ?: false
    }
  }

  private fun contentOf(message: Message): WXMediaMessage {
    val picture = message.picture?.let(::bytesOf)
    val content = WXMediaMessage()
    content.title = message.title
    content.description = message.text
    if (message.userName.isEmpty() && message.url.isEmpty()) {
      content.mediaObject = WXImageObject().apply { imageData = picture }
      return content
    }
    content.thumbData = picture
    content.mediaObject =
      if (message.userName.isEmpty()) WXWebpageObject().apply { webpageUrl = message.url }
      else
        WXMiniProgramObject().apply {
          webpageUrl = message.url
          userName = message.userName
          path = message.path
          miniprogramType = message.type
        }
    return content
  }

  private fun bytesOf(file: String): ByteArray {
    val picture = context.contentResolver.openInputStream(Uri.parse(file)) ?: throw IOException("No picture at $file")
    return picture.use { it.readBytes() }
  }
}
