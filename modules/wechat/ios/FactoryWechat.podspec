Pod::Spec.new do |s|
  s.name = 'FactoryWechat'
  s.version = '1.0.0'
  s.summary = 'Hands things to WeChat'
  s.author = 'Zivizuz'
  s.homepage = 'https://zivizuz.example'
  s.license = 'UNLICENSED'
  s.platforms = {:ios => '16.4'}
  s.swift_version = '5.9'
  s.source = {git: ''}
  s.static_framework = true
  s.dependency 'ExpoModulesCore'
  s.dependency 'WechatOpenSDK'
  # Swift sees WeChat's own calls through the header beside it.
  s.pod_target_xcconfig = {'DEFINES_MODULE' => 'YES', 'SWIFT_COMPILATION_MODE' => 'wholemodule'}
  s.source_files = '**/*.{h,swift}'
end
